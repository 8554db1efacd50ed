/** What the staff's tools for stored data exchange with the service. */

/** The regions to which a school's data can move, in the order in which they are offered. */
export const DATA_REGIONS: Record<string, string> = {
  "au-2": "Australia",
  "ca-2": "Canada",
  "eu-2": "European Union",
  uk: "United Kingdom",
};

/** GET /api/admin/tool/set_org_data_region */
export interface RegionReply {
  success: boolean;
  message: string;
}

/** POST /api/admin/tool/bulk_updater/…: the rest comes by mail. */
export interface DataToolReply {
  success: boolean;
  error?: string;
}

/** GET /api/admin/util/download_student_data: without an address there is nothing to download. */
export interface ChildData {
  redirect_url?: string;
}

export interface AssetReference {
  obj_id: string;
  field: string;
}

/** A stored file, as something shows it. */
export interface AssetUse {
  field_name?: string;
  /** The picture as it is scaled, and the file itself. */
  imaging_url: string;
  asset_url: string;
  all_other_references: AssetReference[];
}

/** By the name of the file. */
export type AssetUses = Record<string, AssetUse>;

export interface StoredAsset extends AssetUse {
  asset_id: string;
  does_s3_file_exist: boolean;
}

export interface ObjectAssets {
  object_references: AssetUses;
  /** By the id of a post's page. */
  item_page_references: Record<string, AssetUses>;
}

/** GET /api/admin/tool/get_item_reference_info, POST /api/admin/tool/overwrite_s3_asset */
export interface AssetReply {
  data?: ObjectAssets | { reference_data: StoredAsset; object_references?: undefined };
  error?: string;
}

/** More are not told. */
export const MOST_REFERENCES = 99;
