/*
 * Looks up an object or an asset by its ID and shows what refers to what, with a way to overwrite
 * an asset. Both kinds come from one request, and the presence of object_references in the reply
 * tells them apart: objects are drawn by ObjectView, assets by AssetView. Each ID shown as a
 * look-up link goes back through lookUp, so one can walk from object to asset and on. The result
 * is held apart from the text in the box, and overwriting works on the result.
 */
import { useState, type ReactNode } from "react";
import { get, post } from "../../../core/api/request";
import type {
  AssetReference,
  AssetReply,
  AssetUse,
  AssetUses,
  StoredAsset,
} from "../../../core/records/staff_data";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Link } from "../../../design/core/link";
import { flash, tell } from "../../../design/dialogs/ask";
import { askForText } from "../../../design/dialogs/ask_for_text";
import { objectAddress } from "../../browsers/object_address";
import toolStyles from "../../frame/tool.module.css";
import { TextBox, ToolForm, useWait } from "../../frame/tool_form";
import styles from "./data.module.css";
import { leftOutWords, SHOWN_REFERENCES } from "./left_out_words";

const FLASH_MS = 1000;
/**
 * Both shown in the question and demanded as the answer, so the two can't drift apart.
 */
const REQUIRED = "overwrite";

/**
 * A reply may come without data, with an error in its place; this is the part left once that is
 * ruled out.
 */
type Data = NonNullable<AssetReply["data"]>;
type LookUp = (id: string) => void;

export function AssetTool() {
  const [typed, setTyped] = useState("");
  // The ID is kept with its data because the box may be edited afterwards, while the heading must
  // still name the object that was looked up.
  const [found, setFound] = useState<{ id: string; data: Data }>();
  const { isBusy, wait } = useWait();

  const lookUp = async (id: string) => {
    // For an ID that comes from a link this puts it in the box; for one from the form it puts back
    // the trimmed text.
    setTyped(id);
    if (!id) return tell({ title: "Error", message: "Please enter an Object or Asset ID" });
    const params = { objectOrAssetId: id };
    const reply = await wait(get<AssetReply>("/api/admin/tool/get_item_reference_info", params));
    // Three outcomes: data replaces what is shown, a reply without data brings up its error, and
    // no reply does nothing more here. In the last two the earlier result stays.
    if (reply?.data) setFound({ id, data: reply.data });
    else if (reply) await tell({ title: "Error", message: reply.error });
  };
  // Links expect a callback that returns nothing, so the promise is dropped here once for all of
  // them.
  const follow: LookUp = (id) => void lookUp(id);

  /** The asset that is shown and counted, whatever stands in the box by now. */
  const overwrite = async ({ asset_id, all_other_references }: StoredAsset) => {
    // Nothing is sent until this is answered. The number of objects named is the full count of
    // references, not just those listed on the page.
    const answer = await askForText({
      title: "Confirm S3 Asset Overwrite",
      message: (
        <>
          This action will overwrite an asset in S3. This will affect at least {all_other_references.length}{" "}
          object(s) in Kivora. This will be logged and alerted to the engineering team.
          <br />
          <br />
          Enter the word &quot;{REQUIRED}&quot; to proceed.
        </>
      ),
      requiredText: REQUIRED,
    });
    if (!answer) return;
    const reply = await wait(post<AssetReply>("/api/admin/tool/overwrite_s3_asset", { assetId: asset_id }));
    if (!reply?.data) return;
    // Shows the asset as the reply describes it after the overwrite, under its own ID, without
    // another look-up.
    setFound({ id: asset_id, data: reply.data });
    void flash("The asset was overwritten in S3.", FLASH_MS);
  };

  return (
    <>
      <ToolForm button="Get Info" isBusy={isBusy} run={() => lookUp(typed.trim())}>
        <p>
          Enter an Object ID to see all of the object&apos;s references, or an Asset ID to see all objects
          referenced and optionally overwrite it.
        </p>
        <TextBox
          label="Object or Asset ID"
          placeholder="item.1234-5678-abcde-fg1234"
          value={typed}
          onChange={setTyped}
        />
      </ToolForm>
      {isBusy && (
        <output>
          <CircularProgress size={18} aria-hidden /> Loading...
        </output>
      )}
      {!isBusy && found?.data.object_references && (
        <>
          <ObjectView id={found.id} uses={found.data.object_references} lookUp={follow} />
          {Object.entries(found.data.item_page_references).map(([pageId, uses]) => (
            <ObjectView key={pageId} id={pageId} uses={uses} lookUp={follow} />
          ))}
        </>
      )}
      {!isBusy && found && !found.data.object_references && (
        <AssetView asset={found.data.reference_data} lookUp={follow}>
          <Button
            variant="contained"
            color="error"
            disabled={!typed.trim()}
            onClick={() => {
              // Tested again for TypeScript: what the condition around the button proves about
              // found.data doesn't hold inside a callback.
              if (!found.data.object_references) void overwrite(found.data.reference_data);
            }}
          >
            Overwrite and Remove Asset
          </Button>
        </AssetView>
      )}
    </>
  );
}

/**
 * Draws one object with a list for each asset it uses; the keys of `uses` are the asset IDs. It
 * serves the object looked up and, with the page ID as `id`, each of its pages. The heading opens
 * the object in a new tab, while the IDs below it start a look-up here.
 */
function ObjectView({ id, uses, lookUp }: { id: string; uses: AssetUses; lookUp: LookUp }) {
  return (
    <section className={styles.asset}>
      <h3>
        Object ID:{" "}
        <Link href={objectAddress(id)} target="_blank">
          {id}
        </Link>
      </h3>
      {Object.entries(uses).map(([assetId, use]) => (
        <ul key={assetId} className={toolStyles.record}>
          <li>
            {use.field_name}: <Link onClick={() => lookUp(assetId)}>{assetId}</Link>
          </li>
          <Views use={use} />
          <li>Other References:</li>
          <References to={use} none="No other references" lookUp={lookUp} />
        </ul>
      ))}
    </section>
  );
}

interface AssetViewProps {
  asset: StoredAsset;
  lookUp: LookUp;
  /** What one can do with a file that is there. */
  children: ReactNode;
}

function AssetView({ asset, lookUp, children }: AssetViewProps) {
  // Without a file in S3 the children are left out, and so the button to overwrite it never
  // appears.
  const { asset_id, does_s3_file_exist: exists } = asset;
  return (
    <section className={styles.asset}>
      <h3>Reference ID: {asset_id}</h3>
      <ul className={toolStyles.record}>
        <Views use={asset} />
        <li>Does asset exist in S3? {exists ? "✓" : "✗"}</li>
        <References to={asset} none="No references to this asset" lookUp={lookUp} />
      </ul>
      {exists && children}
    </section>
  );
}

/**
 * Gives two links, labelled with the host so that one can tell them apart. Both addresses must be
 * absolute, as `new URL` throws on others, and they must differ, since each is also the key.
 */
function Views({ use: { imaging_url, asset_url } }: { use: AssetUse }) {
  return [imaging_url, asset_url].map((url) => (
    <li key={url}>
      View on{" "}
      <Link href={url} target="_blank">
        {new URL(url).host}
      </Link>
    </li>
  ));
}

interface ReferencesProps {
  to: { all_other_references: AssetReference[] };
  none: string;
  lookUp: LookUp;
}

/**
 * Lists the first SHOWN_REFERENCES entries and sums up the rest in one line. leftOutWords is given
 * the full number, not the remainder. At exactly SHOWN_REFERENCES entries nothing is left out and
 * that line is missing.
 */
function References({ to: { all_other_references: references }, none, lookUp }: ReferencesProps) {
  if (!references.length) return <li>{none}</li>;
  return (
    <>
      {references.slice(0, SHOWN_REFERENCES).map(({ obj_id, field }) => (
        <li key={obj_id}>
          <Link onClick={() => lookUp(obj_id)}>{obj_id}</Link>: {field}
        </li>
      ))}
      {references.length > SHOWN_REFERENCES && <li>{leftOutWords(references.length)}</li>}
    </>
  );
}
