/*
 * Draws the zone onto which students drag their answers, and keeps it together with the objects
 * that belong to it. The zone itself consists of a dashed box and an invitation; the question's
 * text and the answer labels are found on the canvas through questionId whenever they are needed.
 * Chosen texts are handed on by updateResponses, and the invitation is left empty once there are
 * chosen responses.
 */
import {
  Rect,
  Textbox,
  classRegistry,
  type FabricObject,
  type FabricObjectProps,
  type StaticCanvas,
} from "fabric";
import { Colors } from "../../design/theme/colors";
import { t } from "../../strings";
import { isLabel } from "../objects/object_types";
import {
  LabelPresetIdentifiers,
  ShapePresetIdentifiers,
  StylePreset,
  type StyleRecord,
} from "../styles/style_preset";
import { QuestionObject } from "./question_object";
import { QUESTION_DROP_ZONE_TYPE } from "./question_object_types";

/**
 * The least width and height that the two getters below report for resizing by hand; the default
 * size of 400 by 300 lies above both.
 */
const MIN_WIDTH = 200;
const MIN_HEIGHT = 100;
const FONT_SIZE = 28;

interface RelatedCanvasObjects {
  dropZone: KivoraQuestionDropZone;
  /** The text of the question. */
  label: FabricObject | undefined;
  /**
   * All answer labels of the question, whether they lie in the zone or not.
   */
  responseOptions: FabricObject[];
}

/**
 * The target of a question whose answers are labels: students drag those that they think right onto it. The question's
 * text and its answers are objects of their own on the same canvas.
 */
export class KivoraQuestionDropZone extends QuestionObject {
  static override type = QUESTION_DROP_ZONE_TYPE;

  static override ownDefaults = {
    width: 400,
    height: 300,
    strokeWidth: 0,
    noScaleCache: false,
    kivoraScaleChangesSize: true,
  };

  declare stylePreset: StyleRecord;

  constructor(
    options: Partial<FabricObjectProps> & { questionId?: string | null; stylePreset?: StyleRecord } = {},
  ) {
    // Gets no options on purpose: the defaults assigned next would overwrite them.
    super();
    Object.assign(this, KivoraQuestionDropZone.ownDefaults, {
      stylePreset: new StylePreset(ShapePresetIdentifiers.PRESET_2, Colors.primary).getStyle(),
    });
    // Comes last so that a given width or stylePreset replaces the default.
    this.setOptions(options);
  }

  /** The look of its box. Also called for each zone that is loaded; early ones were saved without a style. */
  setStylePreset(stylePreset: StyleRecord | undefined): void {
    // Without a style the one from the constructor stays, so there is always something to draw
    // with.
    if (stylePreset) this.stylePreset = stylePreset;
  }

  getUserManipulationMinWidth(): number {
    return MIN_WIDTH;
  }

  getUserManipulationMinHeight(): number {
    return MIN_HEIGHT;
  }

  /**
   * Without a questionId nothing is related; an unset id could otherwise match the unset field of
   * unrelated objects. If several labels carry the id, the last one in the canvas order is taken.
   */
  getRelatedCanvasObjects(canvas: StaticCanvas | undefined = this.canvas): RelatedCanvasObjects {
    const objects = this.questionId ? (canvas?.getObjects() ?? []) : [];
    return {
      dropZone: this,
      label: objects.findLast((object) => isLabel(object) && object.labelForQuestionId === this.questionId),
      responseOptions: objects.filter((object) => object.responseForQuestionId === this.questionId),
    };
  }

  updateResponses(texts: string[]): void {
    // Without a question there is nothing to file the texts under.
    if (this.questionId) this._questions.setResponse(this.questionId, texts);
  }

  /**
   * Takes the question's text and answers off the canvas too, as they would have no zone left. The
   * search uses the canvas passed in and not the default, this.canvas.
   */
  override _onRemoved(canvas: StaticCanvas): void {
    const { label, responseOptions } = this.getRelatedCanvasObjects(canvas);
    canvas.remove(...(label ? [label] : []), ...responseOptions);
    super._onRemoved(canvas);
  }

  _getObjects(): FabricObject[] {
    const { width, height, stylePreset } = this;
    // Shared by box and text: both are centred on the middle of the zone and as wide as it is.
    const part = {
      originX: "center",
      originY: "center",
      left: 0,
      top: 0,
      width,
      objectCaching: false,
    } as const;
    const plain = new StylePreset(LabelPresetIdentifiers.PRESET_1, Colors.primary);
    const classic = plain.withPresetIdentifier(LabelPresetIdentifiers.PRESET_2);
    // The invitation looks like PRESET_1 except for font and alignment, which come from PRESET_2.
    // The assertions rely on that preset having both.
    const textStyle = plain.withFont(classic.getFont()!).withAlignment(classic.getAlignment()!).getStyle();
    const look = StylePreset.fromFabricObject(this);
    // Decides the colour of the invitation: white with this preset, otherwise the zone's own
    // colour.
    const isFilled = look.getPresetIdentifier() === ShapePresetIdentifiers.PRESET_3;
    // Through an answer it would show like a line that crosses it out.
    const invitation = this._chosenResponses.length ? "" : t("formativeAssessment:dropZoneLabel");
    // The box comes first so that the text lies over it. Its stylePreset may replace the corners
    // and dashes set before it, but not the strokeWidth of 4 after it.
    return [
      new Rect({
        ...part,
        height,
        rx: 20,
        ry: 20,
        strokeDashArray: [15, 15],
        ...stylePreset,
        strokeWidth: 4,
      }),
      new Textbox(invitation, {
        ...part,
        ...textStyle,
        fontSize: FONT_SIZE,
        fill: isFilled ? Colors.white : look.getColor(),
      }),
    ];
  }
}

// Lets Fabric find the class by its type when a saved page is loaded.
classRegistry.setClass(KivoraQuestionDropZone);
