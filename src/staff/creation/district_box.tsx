/*
 * Draws the box in which a district is searched by name, with the matches in a list below it. The
 * words, the matches and the choice all live in the DistrictChoice; the Autocomplete shows them
 * and reports back. Typing goes to type, a click on a match to choose, and closing the list to
 * closeList.
 */
import { Autocomplete } from "@base-ui/react/autocomplete";
import { observer } from "mobx-react-lite";
import { useContext, useId, useRef } from "react";
import type { FoundDistrict } from "../../core/records/staff_creation";
import { joinClasses } from "../../design/core/join_classes";
import paper from "../../design/core/popover.module.css";
import { FieldFrame } from "../../design/core/text_field";
import fieldStyles from "../../design/core/text_field.module.css";
import { OverlayContainer } from "../../design/overlays/modal";
import styles from "./creation.module.css";
import type { DistrictChoice } from "./district_choice";

export const DistrictBox = observer(function DistrictBox({ choice }: { choice: DistrictChoice }) {
  // type and choose are arrow functions of the choice, so they keep their this when taken out of
  // it.
  const { typed, found, chosen, isLocked, hasFailed, type, choose } = choice;
  const id = useId();
  // The list is placed against the whole frame of the field, not just the input inside it.
  const field = useRef<HTMLDivElement>(null);
  const container = useContext(OverlayContainer);
  // With mode "none" the matches are shown as the service returned them, neither filtered by the
  // words nor completed in the field. An empty array opens the list with "No districts found",
  // while undefined keeps it shut.
  return (
    <Autocomplete.Root
      items={found ?? []}
      itemToStringValue={({ name }: FoundDistrict) => name}
      mode="none"
      value={typed}
      onValueChange={(text, { reason }) => {
        // Clicking a match also reports a new text. Passing that to type would drop the choice
        // just made and start another search.
        if (reason === "input-change" || reason === "input-clear") void type(text);
      }}
      open={found !== undefined && !chosen}
      onOpenChange={(isOpen, { reason }) => {
        // The words stay. They open the list again with the next letter.
        if (!isOpen && reason !== "input-change" && !chosen) choice.closeList();
      }}
      disabled={isLocked}
    >
      <div ref={field}>
        <FieldFrame
          id={id}
          fullWidth
          label="District"
          disabled={isLocked}
          error={hasFailed}
          helperText={hasFailed && "The search for districts has failed. Please try again."}
        >
          <Autocomplete.Input
            id={id}
            dir="auto"
            placeholder="District Id"
            autoComplete="off"
            className={fieldStyles.input}
          />
        </FieldFrame>
      </div>
      <Autocomplete.Portal container={container}>
        <Autocomplete.Positioner anchor={field} sideOffset={6} className={paper.positioner} data-overlay="">
          <Autocomplete.Popup className={joinClasses(paper.popup, styles.districts)}>
            <Autocomplete.Empty className={styles.noDistrict}>No districts found</Autocomplete.Empty>
            <Autocomplete.List>
              {(district: FoundDistrict) => (
                <Autocomplete.Item
                  key={district.id}
                  value={district}
                  className={styles.district}
                  onClick={() => choose(district)}
                >
                  <span dir="auto">{district.name}</span>
                </Autocomplete.Item>
              )}
            </Autocomplete.List>
          </Autocomplete.Popup>
        </Autocomplete.Positioner>
      </Autocomplete.Portal>
    </Autocomplete.Root>
  );
});
