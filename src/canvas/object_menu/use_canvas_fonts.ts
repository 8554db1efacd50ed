import { useEffect, useState } from "react";
import { CanvasFonts } from "../styles/canvas_fonts";
import { loadCanvasFonts } from "../styles/load_canvas_fonts";
import { areFontsMissing } from "../styles/missing_fonts";

let areLoaded = false;

/** Loads the fonts that labels can have when they are first needed. Tells whether they can be shown. */
export function useCanvasFonts(areNeeded: boolean): boolean {
  const [areReady, setReady] = useState(areLoaded);
  useEffect(() => {
    if (!areNeeded || areReady) return;
    void loadCanvasFonts(CanvasFonts.allFonts).then(() => {
      areLoaded = !areFontsMissing();
      setReady(true);
    });
  }, [areNeeded, areReady]);
  return areReady;
}
