export { VideoOrigin } from "./video_origin";
