/*
 * Looks up one stored record by the id in the address and shows it as JSON with links.
 * ObjectBrowser reads the id and holds the request; ObjectScreen shows either a list of matching
 * ids or a FoundRecord. Each link leads back to this screen with another id, so one can walk from
 * record to record. A record with a share token also gets a link to its public page.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { FoundObject, StoredRecord } from "../../core/records/browsers";
import { Loaded } from "../../core/store/loaded";
import { Link } from "../../design/core/link";
import { joinClasses } from "../../design/core/join_classes";
import { withSpinner } from "../../design/dialogs/ask";
import { LookUp } from "../frame/look_up";
import { StaffPage, staffFrame } from "../frame/staff_page";
import frameStyles from "../frame/staff_page.module.css";
import { linkify } from "../users/linkify";
import styles from "./browsers.module.css";
import { objectAddress } from "./object_address";
import { objectLinks } from "./object_links";
import { WithPreview } from "./object_preview";

class ObjectBrowser extends ScreenController {
  /**
   * Must stand before found, whose initializer reads it. Blanks around a pasted id are cut off.
   */
  readonly objectId = this.route.params.objectId?.trim() ?? "";
  /**
   * Without an id this is an empty string instead of a Loaded: nothing is requested, and the
   * screen shows only the search box.
   */
  readonly found =
    this.objectId &&
    new Loaded(() => get<FoundObject>("/api/admin/tool/look_up_dynamo_object", { object_id: this.objectId }));

  lookUp = (objectId: string): void => {
    // The same id would leave the address as it is, so the record is loaded again in place.
    // Another id goes into the address.
    if (this.found && objectId === this.objectId) void withSpinner(undefined, this.found.load());
    else router.location.setSearch({ objectId });
  };
}

const ObjectScreen = observer(function ObjectScreen({ controller }: { controller: ObjectBrowser }) {
  const { objectId, found, lookUp } = controller;
  return (
    <StaffPage>
      <div className={joinClasses(frameStyles.tools, styles.lookUp)}>
        <LookUp placeholder="Email, Kivora Id, or Clever Id" initial={objectId} onLookUp={lookUp} />
      </div>
      {found && (
        <Show loaded={found}>
          {(value) =>
            value.multiple_objects_found ? (
              <section className={styles.matches}>
                Multiple objects found:
                {value.multiple_objects_found.map((id) => (
                  <Link key={id} href={objectAddress(id)}>
                    {id}
                  </Link>
                ))}
              </section>
            ) : (
              <FoundRecord found={value} />
            )
          }
        </Show>
      )}
    </StaffPage>
  );
});

const FoundRecord = observer(function FoundRecord({
  found,
}: {
  /**
   * The reply with several matches is ruled out by the type, so the record and its prefixes can be
   * read without a check.
   */
  found: Exclude<FoundObject, { multiple_objects_found: string[] }>;
}) {
  // It lets anybody in who reads it on the screen: the link is enough.
  const { share_token: _, ...record } = found.dy_object;
  // Built from the reply itself, since record no longer has the token that the address needs.
  const link = sharedPage(found.dy_object);
  return (
    <>
      <h1 className={styles.heading}>{found.type}</h1>
      {link && (
        <Link href={link.address} target="_blank">
          {link.title}
        </Link>
      )}
      <pre className={styles.record} data-testid=":stored-record">
        {linkify(JSON.stringify(record, null, 4), objectLinks(found.object_prefixes)).map(
          ({ text, href, isDate }, place) => {
            // The text never changes its order.
            const key = `${place}`;
            if (isDate) return <mark key={key}>{text}</mark>;
            // A plain string needs no key in a list of React children; the elements around it do.
            if (!href) return text;
            // The text of a link is the whole id, as objectLinks writes it, so it also serves to
            // find the preview.
            return (
              <WithPreview key={key} id={text}>
                <Link href={href}>{text}</Link>
              </WithPreview>
            );
          },
        )}
      </pre>
    </>
  );
});

/** Where others see the post or activity. */
function sharedPage(record: StoredRecord): { title: string; address: string } | undefined {
  const { item_id, prompt_id, share_token } = record as Record<string, string | undefined>;
  if (!share_token) return undefined;
  // An item gives "/pages/shared_item?item_id=...&share_token=...&mode=share" after the public
  // address; URLSearchParams escapes the values.
  const addressOf = (page: string, params: Record<string, string>) =>
    `${buildSettings.publicUrl}/pages/${page}?${new URLSearchParams(params).toString()}`;
  // Comes before the check of prompt_id, so a record that has both is shown as an item.
  if (item_id) {
    const address = addressOf("shared_item", { item_id, share_token, mode: "share" });
    return { title: "View item in Kivora", address };
  }
  if (!prompt_id) return undefined;
  return {
    title: "View prompt in Kivora",
    address: addressOf("shared_activity", { share_token, prompt_id }),
  };
}

export default defineScreen(ObjectBrowser, ObjectScreen, { frame: staffFrame("Dynamo Browser") });
