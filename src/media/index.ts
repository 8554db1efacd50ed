// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { VideoOrigin } from "./video_origin";

// Recording: one session for each recorder, whatever it records.
export { RecordingState } from "./recording/recording_state";
export { RecordingSession } from "./recording/recording_session";
export { countDown } from "./recording/countdown_overlay";
export { canFilm } from "./screen_recorder/can_film";
export { ScreenRecorder, type ScreenRecording } from "./screen_recorder/screen_recorder";
export { recordingBlinkClass, recordingButtonStyles } from "./recording/recording_button_styles";

// Voices.
export { useVoiceSession, type VoiceSession } from "./recording/use_voice_session";
export type { VoiceRecording } from "./recording/voice_recorder";
export { AudioCommentRecorder } from "./recording/audio_comment_recorder";
export { RecordingControls, RecordingControlsLayout } from "./recording/recording_controls";
export { transcodeToMp3 } from "./transcoding/transcode_to_mp3";
export { finishRecording } from "./transcoding/finish_recording";
export { AudioCaption, type CaptionSound, type PressUpload } from "./captions/audio_caption";
export { AudioEditor } from "./captions/audio_editor";

// Players.
export { VideoPlayer } from "./players/video_player";
export { VoicePlayer } from "./players/voice_player";
export { FilmSource } from "./players/film_source";
export { trustedMediaUrl } from "./players/media_url";
export { controlsWhenReady } from "./players/controls_when_ready";

// The camera and files.
export { CameraScreen, FileUploadModal } from "./in_other_screens";
export { captureVideoFrame } from "./camera/capture_video_frame";
export { chooseBrowserFiles, chooseFiles } from "./files/choose_files";
export { alertFileFailed, alertPictureFailed } from "./files/file_failure_alert";
export { resizePickedImageAsset } from "./files/resize_picked_image_asset";

// Google Drive.
export { convertDriveFiles, getDriveUploadTags, type DrivePickedFile } from "./drive/drive_picked_file";
export { showGoogleErrorAlert, tellGoogleError } from "./drive/google_error_alert";
export { isGoogleDriveAvailable } from "./drive/google_picker";
export { openGoogleDrivePicker } from "./drive/open_google_drive_picker";

// For the console's screens. What they and their screen share is an observable record.
export { DropRegion } from "./files/drop_region";
export { GoogleDrivePicker } from "./drive/google_drive_picker";
export { FileUpload } from "./console_elements/file_upload";
export { Photo } from "./console_elements/photo";
export { shrinkPhoto } from "./console_elements/small_photo";
export { ImageCapture } from "./console_elements/image_capture";
export { ImageCaptureMobile } from "./console_elements/image_capture_mobile";
export { AudioClipRecorder } from "./console_elements/audio_clip_recorder";
export type { AudioVars, FinishedVoice } from "./console_elements/audio_clip";
export { ItemVideoPlayer } from "./console_elements/item_video_player";
export { ItemAudioCaption } from "./console_elements/item_audio_caption";
