/*
 * Lays out the picture files and tables of the design so that a missing or wrong picture is seen
 * at once. Nested tables are first flattened into pairs of name and address, which one component
 * then draws as captioned figures.
 */
import { ImageAssets } from "../../pictures/image_assets";
import { IMAGE_PATHS } from "../../pictures/image_paths";
import { SHORT_CODES, shortCodePicture } from "../../pictures/short_codes";
import styles from "../gallery.module.css";
import { States } from "../states";

/**
 * The query and the default import make each module's value an address, so the list can go
 * straight into img elements.
 */
const avatars = Object.values(
  import.meta.glob<string>("../../../../service/people/icons/*.svg", {
    eager: true,
    query: "?url",
    import: "default",
  }),
);

/**
 * Refers to itself, so groups may be nested to any depth.
 */
type Table = { readonly [name: string]: string | Table };

/**
 * A group's name is put before the names in it: { a: "1.svg", b: { c: "2.svg" } } gives "a" and "b
 * c". Only the nearest group is named.
 */
function picturesOf(table: Table, group = ""): [name: string, address: string][] {
  return Object.entries(table).flatMap(([name, entry]) =>
    typeof entry === "string" ? [[group + name, entry] as [string, string]] : picturesOf(entry, `${name} `),
  );
}

/**
 * Names serve as keys and must differ within one list. Those containing "white" or "disabled" get
 * a dark ground, on which pale drawings can be seen.
 */
function Pictures({ pictures, height }: { pictures: [name: string, address: string][]; height: number }) {
  return (
    <div className={styles.icons} style={{ width: "100%" }}>
      {pictures.map(([name, address]) => (
        <figure key={name} style={/white|disabled/.test(name) ? { background: "#596676" } : undefined}>
          <img src={address} alt={name} style={{ height, maxWidth: "100%", objectFit: "contain" }} />
          <figcaption style={{ overflowWrap: "anywhere" }}>{name}</figcaption>
        </figure>
      ))}
    </div>
  );
}

export default function AllPictures() {
  return (
    <>
      <States of="People and classes">
        {avatars.map((address) => (
          <img key={address} src={address} alt="" width={56} style={{ borderRadius: "50%" }} />
        ))}
      </States>
      {Object.entries(ImageAssets).map(([group, pictures]) => (
        <States key={group} of={`ImageAssets.${group}`}>
          <Pictures pictures={picturesOf(pictures)} height={group === "Icons" ? 32 : 90} />
        </States>
      ))}
      <States of="IMAGE_PATHS">
        <Pictures pictures={picturesOf(IMAGE_PATHS)} height={48} />
      </States>
      <States of="Short codes">
        <Pictures pictures={SHORT_CODES.map(([code, file]) => [code, shortCodePicture(file)])} height={18} />
      </States>
    </>
  );
}
