import { post } from './endpoint.ts'

/** The authorisation of the partner platform. */
export const authTarvel = post<(record: Record<string, unknown>) => Record<string, unknown>>('tarvel/authTarvel', {
  noAuth: true,
})
