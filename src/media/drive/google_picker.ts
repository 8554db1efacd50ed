/*
 * Describes as much of Google's picker library as is used here, and builds and shows its window.
 * The types are written by hand and laid over a global object that Google's script fills, so the
 * compiler can't check them against the real library. A token must be granted and the library
 * loaded before the window is shown; what people do in it comes back through a callback.
 */
import { buildSettings } from "../../core/build_settings";
import { DRIVE_PICKER_MIME_TYPES, type DriveMediaKind } from "./drive_file_types";

/** A file that was picked, as Google describes it. */
export interface PickedDocument {
  id: string;
  name: string;
  mimeType: string;
  url: string;
  /**
   * May be a number, digits in a string, or absent; `fetchPicked` converts it and counts an absent
   * one as 0.
   */
  sizeBytes?: number | string;
  /** By how much Drive turns a photo, clockwise. */
  rotationDegree?: number;
}

interface PickerAnswer {
  /**
   * The last member admits other strings while editors still suggest the three known ones.
   * Callbacks must ignore actions they don't know.
   */
  action: "picked" | "cancel" | "loaded" | (string & {});
  docs?: PickedDocument[];
}

interface DocsView {
  setLabel(label: string): DocsView;
  setOwnedByMe(isOwned: boolean): DocsView;
  setEnableDrives(areEnabled: boolean): DocsView;
  setIncludeFolders(areIncluded: boolean): DocsView;
}

interface PickerBuilder {
  addView(view: DocsView): PickerBuilder;
  enableFeature(feature: unknown): PickerBuilder;
  setOAuthToken(token: string): PickerBuilder;
  setDeveloperKey(key: string): PickerBuilder;
  setOrigin(origin: string): PickerBuilder;
  setSelectableMimeTypes(types: string): PickerBuilder;
  setSize(width: number, height: number): PickerBuilder;
  setCallback(onAnswer: (answer: PickerAnswer) => void): PickerBuilder;
  build(): { setVisible(isVisible: boolean): void };
}

/** What Google's script brings along. */
interface PickerLibrary {
  PickerBuilder: new () => PickerBuilder;
  DocsView: new (id?: unknown) => DocsView;
  ViewId: Record<"DOCUMENTS" | "PRESENTATIONS" | "DOCS_IMAGES" | "SPREADSHEETS" | "PDFS", unknown>;
  Feature: Record<"MULTISELECT_ENABLED" | "SUPPORT_DRIVES", unknown>;
}

/** Without its keys a deployment has no Drive: nothing then offers it. */
export function isGoogleDriveAvailable(): boolean {
  const { clientId, drivePickerKey } = buildSettings.google;
  return Boolean(clientId && drivePickerKey);
}

/**
 * Throws when the "picker" library isn't loaded yet. Returns at once: the choice arrives later
 * through `onAnswer`, which may be called several times, for instance with "loaded" before
 * "picked".
 */
export function showGooglePicker(
  token: string,
  kinds: readonly DriveMediaKind[],
  onAnswer: (answer: PickerAnswer) => void,
): void {
  const { picker } = globalThis.google as unknown as { picker: PickerLibrary };
  const { DocsView, Feature, ViewId } = picker;
  const own = (label: string, id?: unknown) => new DocsView(id).setLabel(label).setOwnedByMe(true);
  const hasDocuments = kinds.includes("pdf");
  // Entries for kinds that weren't asked for are false and get skipped below. With only "image",
  // four views remain: the three general ones and "My Images". Video and audio have no view of
  // their own and are found in the general ones.
  const views = [
    own("My Drive"),
    new DocsView().setLabel("Shared Drives").setEnableDrives(true).setIncludeFolders(true),
    new DocsView().setLabel("Folders Shared with Me").setIncludeFolders(true),
    hasDocuments && own("My Docs", ViewId.DOCUMENTS),
    hasDocuments && own("My Slides", ViewId.PRESENTATIONS),
    kinds.includes("image") && own("My Images", ViewId.DOCS_IMAGES),
    hasDocuments && own("My Sheets", ViewId.SPREADSHEETS),
    hasDocuments && own("My PDFs", ViewId.PDFS),
  ];
  // The MIME types restrict what can be picked, whichever view it is in. Google wants them as one
  // string: "image" gives "image/jpeg,image/jpg,image/png".
  const builder = new picker.PickerBuilder()
    .enableFeature(Feature.MULTISELECT_ENABLED)
    .enableFeature(Feature.SUPPORT_DRIVES)
    .setOAuthToken(token)
    .setDeveloperKey(buildSettings.google.drivePickerKey)
    .setOrigin(window.location.origin)
    .setSelectableMimeTypes(kinds.flatMap((kind) => DRIVE_PICKER_MIME_TYPES[kind]).join(","))
    .setSize(1051, 650)
    .setCallback(onAnswer);
  for (const view of views) if (view) builder.addView(view);
  builder.build().setVisible(true);
}
