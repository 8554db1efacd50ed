/*
 * Gathers the functions of several modules into one object and registers it under a single name. A
 * later spread or key replaces an earlier one of the same name.
 */
import { registerService } from "../../console/services";
import { getFormattedAlbumImageList } from "./album_images";
import * as comments from "./comments";
import { formatItemResponse } from "./item_editor_data";
import * as helpers from "./item_helpers";
import { loadItem, loadItemForEditing } from "./load_item";
import * as moderation from "./moderation";
import { getTaggedPeople } from "./tagged_people";
import { canTranslate, translateComment } from "./translation";

/** What all screens do with posts, under one name for those outside the journal. */
const itemService = {
  loadItem,
  loadItemForEditing,
  ...moderation,
  ...comments,
  canTranslateComment: canTranslate,
  translateComment,
  ...helpers,
  formatItemResponse,
  getFormattedAlbumImageList,
  getTaggedPeople,
};

/**
 * The type comes from the object itself, so a new export of a spread module shows up here without
 * an edit.
 */
declare module "../../console/services" {
  interface Services {
    itemService: typeof itemService;
  }
}
registerService("itemService", () => itemService);
