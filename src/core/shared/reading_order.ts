interface Box {
  left: number;
  top: number;
  height: number;
}

/** Things on a page as one reads them: those side by side from left to right, though one may stand higher. */
export function compareInReadingOrder(a: Box, b: Box): number {
  const areSideBySide = a.top <= b.top + b.height && b.top <= a.top + a.height;
  return areSideBySide ? a.left - b.left : a.top - b.top;
}
