import { toast } from '@/platform/dialogs'
import { failureText } from '@/utils/values'

/** Says why something failed. */
export const tellFailure = (error: unknown, fallback?: string): void => void toast(failureText(error, fallback))
