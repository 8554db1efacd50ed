/**
 * An icon is drawn once: in design/icons, under the same name, or in public/images/icons. Its pictures are made from
 * that drawing when the page is built; scripts/pictures.ts says how each form looks.
 */
export type IconForm =
  | "white"
  | "gray"
  | "disabled"
  | "blue"
  | "green"
  | "red"
  | "orange"
  | "light_circle"
  | "green_circle"
  | "framed";

export function icon(name: string, form?: IconForm): string {
  return `/images/icons/${form ? `${name}.${form}` : name}.svg`;
}

/** Things from a classroom, for empty lists and notices. */
export function drawing(name: string): string {
  return `/images/drawings/${name}.svg`;
}

/** Saved pages point to their paper by this address: it has to stay. */
export function background(name: string): string {
  return `/images/backgrounds/${name}.svg`;
}
