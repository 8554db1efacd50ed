/*
 * Gathers what the editor starts with: a drawing state, the finished pictures of its pages and
 * their thumbnail addresses. `firstPages` takes the first source that is there and adds the
 * thumbnails of the stored post, while `pagesFromPhotos` does the same job for photos, which have
 * to load first. Both use `withPictures`, which gives entries only to pages whose picture has an
 * address. The question store is shared, and is filled or cleared here as a side effect.
 */
import { loadImage } from "../../core/assets/data_urls";
import { loggingService } from "../../core/logging/logging_service";
import {
  getThumbnailResizedUrl,
  DrawingState,
  isTemplateFlow,
  ObjectLocking,
  questionStore,
  type SavedObject,
} from "../../canvas";
import type { CreativeToolsHost, EditedItem, PagePhoto } from "../host";
import { pagesOfItem } from "./edited_item";
import type { SerializedPage } from "./serialized_page";

interface FirstPages {
  /**
   * Left undefined by `firstPages` when there are only uploaded images to start from;
   * `pagesFromPhotos` always sets it.
   */
  drawingState?: DrawingState;
  serializedPages: Record<string, SerializedPage>;
  pageIdToThumbnailUrl: Record<string, string>;
}

/**
 * The pages with which the editor opens: interrupted work, an earlier step of this editing, the post, or a blank page.
 * Pages from photos come later. Questions are put into their store first, as a drawing state copies them from there.
 */
export function firstPages(host: CreativeToolsHost): FirstPages {
  questionStore.takesAnswers = !isTemplateFlow(host.creativeFlowType);
  const { drawingState, serializedPages, pageIdToThumbnailUrl } = openPages(host);
  // Pages that nobody has changed are shown as the service knows them.
  const stored = drawingState ? storedThumbnails(host.editedItem, drawingState) : {};
  // The later spread wins, so a picture of recovered or kept work replaces the stored thumbnail of
  // the same page.
  return { drawingState, serializedPages, pageIdToThumbnailUrl: { ...stored, ...pageIdToThumbnailUrl } };
}

function openPages(host: CreativeToolsHost): FirstPages {
  const { recoveredAutosaveData: recovered, keptState, editedItem: item } = host;
  if (recovered) {
    questionStore.refresh(recovered.questions, recovered.questionResponses);
    const drawingState = DrawingState.fromPages(recovered.pageData, recovered.currentPageId);
    return withPictures(drawingState, (pageId) => {
      const picture = recovered.compositeImageURLs?.[pageId];
      return picture && { ...picture, scale: recovered.compositeImageScaleMappings?.[pageId] };
    });
  }
  // The kept state is taken as it is, not rebuilt from pages, and the question store isn't
  // touched.
  if (keptState) {
    return withPictures(keptState, (pageId) => {
      const picture = host.keptPictures?.[pageId];
      const compositeImageMap = host.keptPictureMaps?.[pageId];
      return picture && { ...picture, compositeImageMap };
    });
  }
  if (item?.pages?.objects.length) {
    questionStore.refresh(item.questions as never, item.question_responses as never);
    const drawingState = DrawingState.fromPages(pagesOfItem(item));
    return { drawingState, serializedPages: {}, pageIdToThumbnailUrl: {} };
  }
  // The store is shared by the whole module graph, so what an earlier opening left in it has to go
  // before a blank page is made.
  questionStore.clear();
  const drawingState = host.uploadedImages?.length ? undefined : DrawingState.empty();
  return { drawingState, serializedPages: {}, pageIdToThumbnailUrl: {} };
}

/** Pages of older posts have no id: they are known by their place. */
function storedThumbnails(item: EditedItem | null | undefined, state: DrawingState): Record<string, string> {
  const thumbnails: Record<string, string> = {};
  for (const [index, page] of (item?.pages?.objects ?? []).entries()) {
    // The page's own id wins over its place. A page with neither, or without an address, gets no
    // thumbnail.
    const pageId = page.item_page_id ?? state.pageIdList[index];
    const url = page.composite_image_resizable_url;
    if (pageId && url) thumbnails[pageId] = getThumbnailResizedUrl(url);
  }
  return thumbnails;
}

/** Pages that the host only kept come without a picture. */
function withPictures(
  drawingState: DrawingState,
  pictureOf: (pageId: string) => (Partial<SerializedPage> & { url?: string }) | undefined,
): FirstPages {
  const serializedPages: Record<string, SerializedPage> = {};
  const pageIdToThumbnailUrl: Record<string, string> = {};
  for (const pageId of drawingState.pageIdList) {
    // Missing sizes become 0. Whatever else the picture brings, such as its scale or map, is
    // passed on.
    const { url, width = 0, height = 0, ...picture } = pictureOf(pageId) ?? {};
    if (!url) continue;
    pageIdToThumbnailUrl[pageId] = url;
    serializedPages[pageId] = {
      ...picture,
      compositeImageDataUrl: url,
      width,
      height,
      fabricData: drawingState.currentFabricData(pageId),
    };
  }
  return { drawingState, serializedPages, pageIdToThumbnailUrl };
}

/** A page for each photo, which fills it and can't be moved by accident. A photo that can't be read is left out. */
export async function pagesFromPhotos(
  photos: readonly PagePhoto[],
): Promise<FirstPages & { lostPhotos: number }> {
  // The results keep the order of the photos, so an index leads from a load back to its photo, and
  // one failure doesn't reject the others.
  const loads = await Promise.allSettled(photos.map(objectOfPhoto));
  const pages = loads.flatMap((load, index) => {
    if (load.status === "fulfilled") {
      // The id is made here because the drawing state and the picture map below both need the same
      // one.
      return [{ pageId: DrawingState.generatePageId(), object: load.value, url: photos[index].imgUrl }];
    }
    loggingService.error("A photo could not become a page", { error: load.reason });
    return [];
  });
  // If no photo could be read, the editor still gets a state to work with, and `lostPhotos` equals
  // the number of photos.
  const drawingState = pages.length
    ? DrawingState.fromImages(pages.map(({ pageId, object }) => [pageId, object]))
    : DrawingState.empty();
  const pictures = new Map(
    pages.map(({ pageId, object, url }) => {
      // `objectOfPhoto` sets both to the natural size of the photo. With a scale of 1, the photo
      // itself serves as the page's finished picture.
      const { width, height } = object as { width: number; height: number };
      return [pageId, { url, width, height, scale: 1 }];
    }),
  );
  return {
    ...withPictures(drawingState, (pageId) => pictures.get(pageId)),
    lostPhotos: photos.length - pages.length,
  };
}

/**
 * Rejects when the photo can't be loaded, which the caller counts as lost. The origin is the
 * middle of the photo and lies at 0, 0, the middle of the page.
 */
async function objectOfPhoto({ imgUrl, s3id, originalSource }: PagePhoto): Promise<SavedObject> {
  const { naturalWidth: width, naturalHeight: height } = await loadImage(imgUrl);
  return {
    type: "image",
    src: imgUrl,
    src_S3id: s3id,
    crossOrigin: "anonymous",
    originalSource,
    originX: "center",
    originY: "center",
    left: 0,
    top: 0,
    width,
    height,
    scaleX: 1,
    scaleY: 1,
    angle: 0,
    minScaleLimit: 0.05,
    selectable: true,
    kivoraLockStatus: ObjectLocking.LOCK_STATUS.LOCKED,
  };
}
