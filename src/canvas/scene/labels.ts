import { Textbox, type CursorBoundaries, type IText, type Point } from "fabric";
import { Colors } from "../../design/theme/colors";
import { directionOf } from "../../strings";
import { traceCentredBox } from "../objects/draw_box";
import { extendMethod } from "./extend_method";
import { openHiddenTextField } from "./hidden_text_field";

/** The text of a label that was just added: it gives the cursor its height. */
export const ZERO_WIDTH_SPACE = "\u200B";

/** A width that follows the text. */
const CALCULATE = "calculate";

/** Labels have room between text and edge, rounded borders, and a height of their own. */
export function installLabels(): void {
  Object.assign(Textbox.ownDefaults, {
    minHeight: 0,
    initialExtraHorizontalTextPadding: 0,
    minHorizontalTextPadding: 20,
    minVerticalTextPadding: 10,
    editingBorderColor: Colors.border,
    // The browser itself cuts text. The library would call a method for it that doesn't exist.
    ctrlKeysMapUp: { 67: "copy" },
  });
  Textbox.textLayoutProperties.push("minHeight", "minHorizontalTextPadding", "minVerticalTextPadding");
  const borderProperties = ["textboxBorderRadius", "textboxBorderColor", "textboxBorderWidth"];
  Textbox.cacheProperties = [...Textbox.cacheProperties, ...borderProperties];
  Object.assign(Textbox.prototype, { _controlsVisibility: Object.freeze({ mt: false }) });

  customTextboxLetters();
  customTextboxInitDimensions();
  customTextboxRender();
  customTextboxEditing();
}

/** Latin letters without marks of their own: each character is one. */
const PLAIN = /^[\x20-\u02ff]*$/;

/** A label that is saved counts its letters line by line, for letters with a style of their own. Most have none. */
const NO_LINES = { split: () => [] } as unknown as string;

/** What divides all other writing into letters takes browsers a while to start, for which the first page would wait. */
function customTextboxLetters(): void {
  extendMethod(
    Textbox,
    "graphemeSplit",
    (original) =>
      function (this: Textbox, text: string) {
        return PLAIN.test(text) ? text.split("") : original.call(this, text);
      },
  );

  extendMethod(
    Textbox,
    "toObject",
    (original) =>
      function (this: Textbox, properties?: string[]) {
        const { text } = this;
        if (Object.keys(this.styles).length) return original.call(this, properties);
        this.text = NO_LINES;
        try {
          // What gave the cursor its height stays until the text is finished.
          const words = text.replaceAll(ZERO_WIDTH_SPACE, "") || text;
          return { ...(original.call(this, properties) as object), text: words };
        } finally {
          this.text = text;
        }
      },
  );
}

function customTextboxInitDimensions(): void {
  extendMethod(
    Textbox,
    "initDimensions",
    (original) =>
      function (this: Textbox) {
        // Else the point of an Arabic sentence would stand before its first word.
        this.direction = directionOf(this.text);
        if ((this.width as unknown) === CALCULATE && this.initialized) {
          this.width = Infinity;
          original.call(this);
          const padding = 2 * (this.initialExtraHorizontalTextPadding + this.minHorizontalTextPadding);
          const textWidth = this.calcTextWidth() || this.cursorWidth || this.MIN_TEXT_WIDTH;
          this.width = textWidth + Math.ceil(padding) + 1;
        }
        original.call(this);
        this._removeExtraneousStyles?.();
      },
  );

  extendMethod(
    Textbox,
    "_wrapText",
    (original) =>
      function (this: Textbox, lines, width: number) {
        const padding = 2 * this.minHorizontalTextPadding;
        this.dynamicMinWidth = 0;
        const wrapped = original.call(this, lines, width - padding) as string[][];
        this.dynamicMinWidth += padding;
        return wrapped;
      },
  );

  extendMethod(
    Textbox,
    "calcTextHeight",
    (original) =>
      function (this: Textbox) {
        return Math.max(original.call(this) + 2 * this.minVerticalTextPadding, this.minHeight);
      },
  );

  extendMethod(
    Textbox,
    "_getTopOffset",
    (original) =>
      function (this: Textbox) {
        return original.call(this) + this.minVerticalTextPadding;
      },
  );

  extendMethod(
    Textbox,
    "_getLineLeftOffset",
    (original) =>
      function (this: Textbox, line: number) {
        const direction = { left: 1, right: -1 }[this.textAlign as string] ?? 0;
        return original.call(this, line) + direction * this.minHorizontalTextPadding;
      },
  );
}

function customTextboxRender(): void {
  extendMethod(
    Textbox,
    "_render",
    (original) =>
      function (this: Textbox, context: CanvasRenderingContext2D) {
        original.call(this, context);
        if (!this.textboxBorderColor && !this.textboxBorderWidth) return;
        context.save();
        context.strokeStyle = this.textboxBorderColor ?? Colors.trueBlack;
        context.lineWidth = this.textboxBorderWidth ?? 1;
        traceCentredBox(context, this.width, this.height, this.textboxBorderRadius ?? 0);
        context.stroke();
        context.restore();
      },
  );

  // Small texts keep their frame away from them, for the handles. Without these it would only run through the next words.
  extendMethod(
    Textbox,
    "_drawBorders",
    (original) =>
      function (this: Textbox, context: CanvasRenderingContext2D, size: Point, style?: object) {
        original.call(this, context, this.hasControls ? size : size.scalarSubtract(2 * this.padding), style);
      },
  );

  extendMethod(
    Textbox,
    "_renderBackground",
    (original) =>
      function (this: Textbox, context: CanvasRenderingContext2D) {
        if (!this.backgroundColor || !this.textboxBorderRadius) return original.call(this, context);
        context.fillStyle = this.backgroundColor;
        traceCentredBox(context, this.width, this.height, this.textboxBorderRadius);
        context.fill();
        this._removeShadow(context);
      },
  );

  extendMethod(
    Textbox,
    "__getCursorBoundariesOffsets",
    (original) =>
      function (this: Textbox, index: number) {
        const offsets = original.call(this, index) as { left: number; top: number };
        // The library mirrors the room beside such a line together with the cursor.
        const isMirrored = this.direction === "rtl" && this.textAlign === "right";
        return isMirrored ? { ...offsets, left: offsets.left - 2 * this.minHorizontalTextPadding } : offsets;
      },
  );

  // The cursor is drawn above the page and never clipped.
  Textbox.prototype.findAncestorsWithClipPath = () => [];
}

export function putCursorAtEnd(label: Textbox): void {
  label.selectionStart = label.selectionEnd = label._text.length;
  label._updateTextarea();
}

function customTextboxEditing(): void {
  Textbox.prototype.kivoraGetAllowsMovingWhileEditing = function () {
    return !this.kivoraTextboxIsModified && (this.text === "" || this.text === ZERO_WIDTH_SPACE);
  };

  extendMethod(
    Textbox,
    "enterEditing",
    (original) =>
      function (this: Textbox, event) {
        const { canvas } = this;
        if (canvas?.isDrawingMode) return;
        if (canvas?.implementsCustomTextEditing) {
          canvas.fire("text:editing:entered", { target: this as unknown as IText });
        } else {
          original.call(this, event);
        }
      },
  );

  // Children tap a finished text two or three times to add to it. What the library marks, the next letter would replace.
  for (const handler of ["doubleClickHandler", "tripleClickHandler"]) {
    extendMethod(
      Textbox,
      handler,
      (original) =>
        function (this: Textbox, event) {
          if (this.canvas?._labelOpenedByTaps !== this) original.call(this, event);
        },
    );
  }

  // One that is left empty goes from its page, which the library would still tell of the change.
  extendMethod(
    Textbox,
    "exitEditing",
    (original) =>
      function (this: Textbox) {
        if (this.kivoraGetAllowsMovingWhileEditing()) Object.assign(this, { _textBeforeEdit: this.text });
        return original.call(this) as Textbox;
      },
  );

  // The first press beside a label ends its editing and leaves it selected.
  extendMethod(
    Textbox,
    "onDeselect",
    (original) =>
      function (this: Textbox, options) {
        const wasEditing = this.isEditing;
        const deselects = original.call(this, options);
        const isOnCanvas = this.canvas?.getObjects().includes(this) ?? false;
        return deselects || (wasEditing && isOnCanvas);
      },
  );

  extendMethod(
    Textbox,
    "renderCursorOrSelection",
    (original) =>
      function (this: Textbox, boundaries?: CursorBoundaries) {
        if (!this.visible || (this.isMoving && this.kivoraGetAllowsMovingWhileEditing())) return;
        original.call(this, boundaries);
      },
  );

  extendMethod(
    Textbox,
    "initHiddenTextarea",
    (original) =>
      function (this: Textbox) {
        this.hiddenTextareaContainer = this.canvas?.wrapperEl;
        original.call(this);
        openHiddenTextField(this, this.hiddenTextarea!);
      },
  );
  // The field doesn't follow the caret: the page would scroll after it.
  Textbox.prototype.updateTextareaPosition = () => {};
}
