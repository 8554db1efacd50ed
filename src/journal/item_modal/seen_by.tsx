/*
 * Lists the people it is given, in their order, each with a picture, a name and the word "Seen".
 * It keeps no state and loads nothing, so an empty list shows the title alone.
 */
import { ModalHeader } from "../../console/elements/modal_header";
import type { ItemPerson } from "../../core/records/item";
import { Avatar } from "../../design/core/avatar";
import { DialogContent } from "../../design/core/dialog";
import styles from "../tagging/tagging.module.css";

interface SeenByProps {
  people: readonly ItemPerson[];
}

/**
 * Rows are keyed by person_id, so a person should stand in the list only once.
 */
export default function SeenBy({ people }: SeenByProps) {
  return (
    <>
      <ModalHeader title="Seen By" />
      <DialogContent>
        <ul className={styles.rows}>
          {people.map(({ person_id, display_name, profile_photo_url }) => (
            <li key={person_id} className={styles.row}>
              <Avatar src={profile_photo_url} size={40} imageOnly />
              <span className={styles.name}>{display_name}</span>
              <span className={styles.detail}>Seen</span>
            </li>
          ))}
        </ul>
      </DialogContent>
    </>
  );
}
