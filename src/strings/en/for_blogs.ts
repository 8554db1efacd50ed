// The tables that the page of the class blogs needs, in place of all. Its build puts this file there.
export { default as accessibility } from "./accessibility.json";
export { default as audioRecorder } from "./audioRecorder.json";
export { default as blog } from "./blog.json";
export { default as calendar } from "./calendar.json";
export { default as comments } from "./comments.json";
export { default as creativeTools } from "./creativeTools.json";
export { default as dates } from "./dates.json";
export { default as fileUpload } from "./fileUpload.json";
export { default as journalFeed } from "./journalFeed.json";
export { default as loginCode } from "./loginCode.json";
export { default as moreOptionsMenu } from "./moreOptionsMenu.json";
export { default as multiFactorAuth } from "./multiFactorAuth.json";
export { default as recording } from "./recording.json";
