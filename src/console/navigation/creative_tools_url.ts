/** Whether somebody is making or changing a post there. */
export function isCreativeToolsURL(path: string): boolean {
  return /^\/(post\/new|item\/new|try\/prompt|item\/[^/]+\/(edit|duplicate))(\/|\?|$)/.test(path);
}
