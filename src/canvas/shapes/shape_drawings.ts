// One filled path each: a style preset gives it its colours, and no edge shows through where parts overlap.
const files = import.meta.glob<string>("./*.svg", { eager: true, query: "?url", import: "default" });

/** The address of a shape's drawing, by the id of the shape. */
export function shapeDrawing(id: string): string {
  return files[`./${id.replace(/[ -]/g, "_")}.svg`];
}
