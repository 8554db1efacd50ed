/*
 * Gathers helpers for geometry, page data and pictures in one object, so that callers need a
 * single import.
 */
import { deserializeKivoraProperties } from "../page_format/custom_properties";
import {
  getOutstandingAssetUploads,
  getPageSettings,
  getThumbnailResizedUrl,
} from "../page_format/page_utils";
import { generateCompositeImageData } from "./composite_image";
import { isRotateControlProtruding } from "./controls";
import * as objectGeometry from "./object_geometry";

/**
 * The geometry exports come first, so a later entry of the same name would win.
 */
export const canvasUtils = {
  ...objectGeometry,
  isRotateControlProtruding,
  generateCompositeImageData,
  getOutstandingAssetUploads,
  getPageSettings,
  getThumbnailResizedUrl,
  deserializeKivoraProperties,
};
