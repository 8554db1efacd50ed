// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing.

export { VideoOrigin } from "./video_origin";

export { RecordingState, RecordingStateChange } from "./recording/recording_state";
export { RecordingSession, type RecordingSessionOptions } from "./recording/recording_session";
export type { RecordingDevice } from "./recording/recording_device";
export { showMediaStartErrorAlert } from "./recording/media_start_error_alert";
