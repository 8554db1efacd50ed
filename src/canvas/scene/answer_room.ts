/** Of something on the page, in its units. */
export interface Edges {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export interface Neighbour extends Edges {
  /** What is to be read or answered must not be covered. A line to write on may be, and an arrow touches what it points to. */
  isText: boolean;
}

/**
 * Where on a worksheet a text can grow whose place is on a certain line: from what stands above it to the next text below it,
 * and as far as nothing stands beside it or beside its question.
 */
export function findRoom(text: Edges, line: number, neighbours: Neighbour[], end: Edges): Edges {
  const room = { ...end, top: -Infinity };
  const reach = (text.right - text.left) / 4;
  const middle = text.left + 2 * reach;
  const isLeft = ({ right }: Edges) => right <= middle - reach;
  const isRight = ({ left }: Edges) => left >= middle + reach;

  let questionTop = text.top;
  for (const other of neighbours) {
    if (isLeft(other) || isRight(other)) continue;
    const bottom = other.isText ? other.bottom : Math.min(other.bottom, text.top);
    const isAbove = other.bottom <= line;
    if (isAbove && bottom > room.top) {
      room.top = bottom;
      questionTop = other.top;
    }
    // Where questions stand close together the first line already touches the next one.
    const isBelow = !isAbove && other.top > (text.top + line) / 2;
    if (isBelow && other.isText) room.bottom = Math.min(room.bottom, other.top);
  }
  // With nothing above it, as on a photo of a worksheet, nobody knows where its question is: it would move onto that.
  if (room.top === -Infinity) room.top = Math.max(text.top, end.top);
  for (const other of neighbours) {
    if (other.bottom <= questionTop || other.top >= room.bottom) continue;
    const { left, right } = other.isText
      ? other
      : { left: Math.max(other.left, text.right), right: Math.min(other.right, text.left) };
    if (isLeft(other)) room.left = Math.max(room.left, right);
    if (isRight(other)) room.right = Math.min(room.right, left);
  }
  return room;
}
