import "../../../src/messaging/gallery/gallery";
