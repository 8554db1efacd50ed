/** POST /api/item/request_asset_upload: where the bytes of one media file may go, and what to call it afterwards. */
export interface AssetUploadGrant {
  /** A post refers to the file by this id. */
  asset_s3_id: string;
  bucket: string;
  hostname: string;
  /** Where the file can be read once it is up. */
  signed_asset_url: string;
  upload_request: {
    url: string;
    method: string;
    headers?: Record<string, string>;
  };
  /** A second grant, for when sending with the first fails. */
  retry_dict?: AssetUploadGrant | null;
}
