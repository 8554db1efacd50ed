/*
 * Wraps a link to a record in a tooltip that tells what the record is. WithPreview takes the kind
 * from the id and leaves the link bare if PREVIEWS has no entry for it. Otherwise Preview asks for
 * the record by its id and lays out the picture and lines that the entry picks from it.
 */
import { type ReactElement } from "react";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { FoundObject, RecordPreview } from "../../core/records/browsers";
import { useLoaded } from "../../core/store/use_loaded";
import { Tooltip } from "../../design/core/tooltip";
import styles from "./browsers.module.css";

type Line = readonly [title: string, value: string | undefined];

/** By the beginning of the id. Pictures come first. */
const PREVIEWS: Record<string, (preview: RecordPreview) => { picture?: string; lines: Line[] }> = {
  // Preview drops a line whose value is undefined but keeps an empty one: without org_id there is
  // no Org Id line, while a missing email still shows its title.
  person: (person) => ({
    picture: person.profile_photo_url,
    lines: [
      ["Name", person.display_name ?? ""],
      ["Email", person.email ?? ""],
      ["Phone", person.mobile_number ?? ""],
      ["Roles", person.roles?.join(", ") ?? ""],
      ["Org Id", person.org_id],
      ["Account Type", person.account_type ?? ""],
    ],
  }),
  class: ({ org_id, name }) => ({
    lines: [
      ["Org Id", org_id],
      ["Name", name ?? ""],
    ],
  }),
  tag: ({ tag_icon_url, tag_name }) => ({ picture: tag_icon_url, lines: [["Name", tag_name ?? ""]] }),
  item: ({ main_image_url }) => ({ picture: main_image_url, lines: [] }),
};

/** Shows who or what an id means while one points at its link. */
export function WithPreview({ id, children }: { id: string; children: ReactElement }) {
  // "person.1" gives "person"; an id without a dot is taken whole.
  const [kind = ""] = id.split(".");
  // Names that objects inherit, such as "constructor", don't pass as kinds. Preview relies on this
  // check when it calls PREVIEWS[kind].
  if (!Object.hasOwn(PREVIEWS, kind)) return children;
  return (
    <Tooltip side="right" popupClassName={styles.preview} title={<Preview id={id} kind={kind} />}>
      {children}
    </Tooltip>
  );
}

function Preview({ id, kind }: { id: string; kind: string }) {
  const loaded = useLoaded(() =>
    get<FoundObject>("/api/admin/tool/look_up_dynamo_object", { object_id: id }),
  );
  return (
    <>
      <strong>{id}</strong>
      <Show loaded={loaded}>
        {(found) => {
          const { picture, lines } = PREVIEWS[kind]!("api_dict" in found ? found.api_dict : {});
          return (
            <>
              {picture && <img src={picture} alt="" />}
              {lines.map(
                ([title, value]) =>
                  value !== undefined && (
                    <span key={title}>
                      {title}: <span dir="auto">{value}</span>
                    </span>
                  ),
              )}
            </>
          );
        }}
      </Show>
    </>
  );
}
