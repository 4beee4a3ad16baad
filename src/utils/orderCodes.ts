const CODES = [
  ...['status', 'order_type', 'order_status', 'activity_type', 'presell_type', 'activeStatus', 'is_refund', 'type'],
  ...['types', '_status', '_type', 'refund_type', 'product_num', 'refund_num', 'cart_num', 'total_num', 'total'],
]

/** Orders as they come from the server, whose codes and counts are numbers or texts: numbers from here on. */
export const readOrders = <T>(record: T): T => read(record) as T

function read(value: unknown, name = ''): unknown {
  if (Array.isArray(value)) return value.map((one) => read(one))
  if (typeof value === 'object' && value !== null) {
    return Object.fromEntries(Object.entries(value).map(([key, one]) => [key, read(one, key)]))
  }
  return typeof value === 'string' && CODES.includes(name) && /^-?\d+$/.test(value) ? Number(value) : value
}
