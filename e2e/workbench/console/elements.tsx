import "../../../src/console/elements/gallery/gallery";
