/** Statuses with which the server refuses shares, and for which there is a way on. */
export const REFUSED = {
  realName: 450,
  mustFollow: 460,
  maintenance: 700,
  /** Others were quicker. */
  soldOut: 230803,
  unpaidOrder: 230823,
} as const
