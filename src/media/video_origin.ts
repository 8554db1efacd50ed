/** Where a video on a page came from. Saved with the page, so the texts stay as they are. */
export const VideoOrigin = {
  FILE_UPLOAD: "file_upload",
  SCREEN_RECORDING: "screen_recording",
  VIDEO_RECORDING: "video_recording",
} as const;

export type VideoOrigin = (typeof VideoOrigin)[keyof typeof VideoOrigin];
