/*
 * Turns a label on the canvas into plain screen measures, colours and text, so that an editor
 * outside the canvas can lie over it. Page sizes are multiplied by zoom and the label's own scale,
 * while the centre goes through the viewport transform.
 */
import type { Textbox } from "fabric";
import { ColorUtils } from "../../design/theme/color_utils";
import { CanvasFonts } from "../styles/canvas_fonts";
import { LEAST_WIDTH } from "./answer_letters";

/** How a label looks on the screen, for who edits its text outside of the canvas. Sizes are in pixels. */
export interface LabelEditingData {
  /**
   * Width and height are those before turning by `angle`; the centre is the point that turning
   * leaves in place.
   */
  width: number;
  height: number;
  centerX: number;
  centerY: number;
  angle: number;
  text: string;
  /**
   * Counts lines after wrapping, so one long paragraph may count as several.
   */
  lineCount: number;
  textColor: string;
  textAlign: string;
  font: string;
  fontSize: number;
  minHorizontalTextPadding: number;
  minVerticalTextPadding: number;
  borderColor: string | null;
  cornerRadius: number;
  borderWidth: number;
  backgroundColor: string | null;
}

export function labelEditingData(
  label: Textbox,
  { inset }: { inset?: { x: number; y: number } },
): LabelEditingData {
  const zoom = label.canvas?.getZoom() ?? 1;
  // At zoom 2, scaleX 0.5 and scaleY 0.75 give 1 and 1.5: a font size of 40 stays 40, a height of
  // 60 becomes 90.
  const [across, down] = [zoom * label.scaleX, zoom * label.scaleY];
  const center = label.getCenterPoint().transform(label.getViewportTransform());
  // The weight may be a number or a string, hence the conversion before comparing.
  const isBold = String(label.fontWeight) === CanvasFonts.classicFontWeight;
  return {
    // An answer on a worksheet is as wide as its words, and they are still to come.
    width: Math.max(label.width, label.ownScale ? LEAST_WIDTH * label.fontSize : 0) * across,
    height: label.height * down,
    centerX: center.x + (inset?.x ?? 0),
    centerY: center.y + (inset?.y ?? 0),
    angle: label.angle,
    text: label.text,
    lineCount: label.textLines.length,
    textColor: ColorUtils.toRgbaString(label.fill as string),
    textAlign: label.textAlign,
    font: isBold ? `${label.fontFamily}-Bold` : label.fontFamily,
    fontSize: label.fontSize * across,
    minHorizontalTextPadding: label.minHorizontalTextPadding * across,
    minVerticalTextPadding: label.minVerticalTextPadding * down,
    borderColor: label.textboxBorderColor && ColorUtils.toRgbaString(label.textboxBorderColor),
    cornerRadius: (label.textboxBorderRadius ?? 0) * across,
    borderWidth: (label.textboxBorderWidth ?? 0) * across,
    backgroundColor: label.backgroundColor ? ColorUtils.toRgbaString(label.backgroundColor) : null,
  };
}
