/*
 * Draws a saved page on a static canvas, which takes no input. One effect loads the fonts and then
 * notes which data they were loaded for; the other draws as soon as that is the current data, and
 * gives React the clean-up. Fonts come first because the library measures text with whatever font
 * the browser has at that moment.
 */
import { StaticCanvas } from "fabric";
import { useEffect, useRef, useState } from "react";
import { getFontFamiliesFromPages } from "../page_format/fonts_of_pages";
import type { CanvasSceneData } from "../page_format/canvas_scene_data";
import { buildPage, showPage } from "../page_format/page_builder";
import { emptySceneData, isValidSceneData } from "../pages/page_data";
import type { QuestionMap, QuestionResponseMap } from "../questions/question";
import { QuestionStore } from "../questions/question_store";
import { customizeCanvas } from "../scene/canvas_customizations";
import { LABEL_PRESET_FONTS } from "../styles/canvas_fonts";
import { loadCanvasFonts } from "../styles/load_canvas_fonts";
import styles from "./canvas_preview.module.css";
import { fitPreview, type Dimensions } from "./fit_preview";

interface KivoraFabricCanvasPreviewProps {
  fabricData: CanvasSceneData;
  questions?: QuestionMap;
  questionResponses?: QuestionResponseMap;
  /** The box that the page is fitted into, in pixels. */
  dimensions: Dimensions;
}

/** A saved page, to look at. A new value in any property draws it anew. */
export default function KivoraFabricCanvasPreview(props: KivoraFabricCanvasPreviewProps) {
  const { fabricData, questions, questionResponses, dimensions } = props;
  const container = useRef<HTMLDivElement>(null);
  // Holds the data itself and not a flag: after a change it still names the former page, which
  // keeps the new one from being drawn before its fonts are there.
  const [dataWithFonts, setDataWithFonts] = useState<CanvasSceneData>();

  useEffect(() => {
    // Keeps a slow load for a former page from being noted after the data has changed.
    let isWanted = true;
    const families = getFontFamiliesFromPages([{ canvas_json: fabricData }]);
    void loadCanvasFonts([...families, ...LABEL_PRESET_FONTS]).then(() => {
      if (isWanted) setDataWithFonts(fabricData);
    });
    return () => {
      isWanted = false;
    };
  }, [fabricData]);

  useEffect(() => {
    if (dataWithFonts !== fabricData) return undefined;
    return drawPage(container.current!, { fabricData, questions, questionResponses, dimensions });
  }, [dataWithFonts, fabricData, questions, questionResponses, dimensions]);

  return <div ref={container} className={styles.preview} />;
}

/**
 * Draws into the container and returns the function that undoes it. Data that is not valid is
 * shown as an empty page.
 */
function drawPage(container: HTMLElement, props: KivoraFabricCanvasPreviewProps): () => void {
  customizeCanvas();
  const fabricData = isValidSceneData(props.fabricData) ? props.fabricData : emptySceneData();
  const { width, height, scale } = fitPreview(fabricData, props.dimensions);
  // The library makes its own element: React may run this twice.
  const canvas = new StaticCanvas(undefined, { width, height, renderOnAddRemove: false });
  // The post that is being edited beside this keeps its own questions.
  canvas.kivoraQuestionStore = new QuestionStore();
  canvas.kivoraQuestionStore.refresh(props.questions, props.questionResponses);
  // Puts the page's origin in the middle of the canvas. At a scale of 0.5 on 400 by 300 pixels,
  // the point (100, 0) lands at (250, 150).
  canvas.setViewportTransform([scale, 0, 0, scale, width / 2, height / 2]);
  container.replaceChildren(canvas.lowerCanvasEl);

  const abort = new AbortController();
  void Promise.resolve(buildPage(fabricData, { signal: abort.signal })).then((page) => {
    // The page may be finished only after the clean-up, when the canvas has already been disposed
    // of.
    if (abort.signal.aborted) return;
    showPage(canvas, page);
    // Needed because `renderOnAddRemove` is off: adding objects draws nothing by itself.
    canvas.renderAll();
  });
  return () => {
    // Aborting comes first, so that a page still being built is not shown on the disposed canvas.
    abort.abort();
    void canvas.dispose();
  };
}
