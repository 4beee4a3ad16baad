/*
 * Checks what typedAmount keeps of a typed text; decimals beyond the second are cut off.
 */
import { expect, test } from 'vitest'
import { typedAmount } from '@/utils/text'

test.each([
  ['abc12', '12'],
  ['1..5', '1.5'],
  ['00.5', '0.5'],
  ['0012', '12'],
  ['12.345', '12.34'],
  ['1.2.3', '1.2'],
  ['.', '0.'],
  ['.5', '0.5'],
  ['0', '0'],
])('%s is typed as %s', (text, amount) => expect(typedAmount(text)).toBe(amount))
