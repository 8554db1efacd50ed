import "../../../src/design/gallery/gallery";
