import { FabricObject, type FabricObjectProps } from "fabric";

/** A shape that is drawn anew in each size, instead of being stretched. */
export abstract class OutlinedShape extends FabricObject {
  static override ownDefaults: Partial<FabricObject> = { kivoraScaleChangesSize: true, noScaleCache: false };

  constructor(options?: Partial<FabricObjectProps>) {
    super();
    Object.assign(this, (this.constructor as typeof OutlinedShape).ownDefaults);
    this.setOptions(options);
  }

  /** Around the centre. */
  protected abstract traceOutline(context: CanvasRenderingContext2D): void;

  override _render(context: CanvasRenderingContext2D): void {
    context.beginPath();
    this.traceOutline(context);
    context.closePath();
    this._renderPaintInOrder(context);
  }
}
