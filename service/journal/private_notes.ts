/*
 * Lists, adds, changes and removes the private notes on a post, each either a text or a recording.
 * Access hangs on one permission of the post, is_private_note_button_visible: listing and adding
 * ask for it through permittedItem, changing and removing through managedNote, which also looks at
 * whose note it is. Adding and changing write first and then read the note back with its author,
 * so answers have the same shape as the list.
 */
import type { RecordList } from "../../src/core/records/account";
import type { PrivateNote } from "../../src/core/records/item";
import { fileUrl } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { list } from "../http/record_list";
import { newId } from "../ids";
import type { Service } from "../service";
import { writtenText } from "./comments";
import { permittedItem, visibleItem } from "./items";
import { presentPerson } from "./present_person";
import { takeFiles } from "./item_files";
import { receiveVoice } from "./upload/voice";

/**
 * A note joined with its author. The last three fields are null together when no person matches
 * author_id.
 */
interface NoteRow {
  private_note_id: string;
  item_id: string;
  text: string | null;
  audio: string | null;
  create_date: number;
  person_id: string | null;
  display_name: string | null;
  photo: string | null;
}

/**
 * The LEFT JOIN keeps notes whose author is gone; a plain join would lose them from the list and
 * make noteRow report them as missing. It stops before WHERE, so that each query adds its own
 * condition.
 */
const NOTES = `SELECT private_note.*, person_id, display_name, photo
  FROM private_note LEFT JOIN person ON person_id = author_id`;

export function privateNotes(request: ApiRequest<PersonSession>): {
  private_notes: RecordList<PrivateNote>;
} {
  // Checked before anything is read; the notes then come oldest first.
  const { item } = permittedItem(request, "is_private_note_button_visible");
  const notes = request.db.all<NoteRow>(
    `${NOTES} WHERE item_id = @itemId ORDER BY private_note.create_date`,
    {
      itemId: item.item_id,
    },
  );
  return { private_notes: list(notes.map((note) => presentNote(request.service, note))) };
}

interface NoteReply {
  private_note: PrivateNote;
}

export async function addPrivateNote(request: ApiRequest<PersonSession>): Promise<NoteReply> {
  const { service, db, parameters, session } = request;
  const { item } = permittedItem(request, "is_private_note_button_visible");
  // Anything but "audio", a missing type included, makes a text note.
  const isVoice = parameters.optionalText("type") === "audio";
  const text = isVoice ? undefined : writtenText(request, "comment_text");
  // Awaited before the transaction, whose callback is synchronous and can't wait for an upload.
  const audio = isVoice ? await receiveVoice(request, item) : undefined;
  const private_note_id = newId("private_note");
  // The row and the handing over of its recording belong to one transaction, so that neither is
  // kept without the other.
  db.transaction(() => {
    // The post may have gone while the recording came in.
    permittedItem(request, "is_private_note_button_visible");
    db.put("private_note", {
      private_note_id,
      item_id: item.item_id,
      author_id: session.personId,
      text,
      audio,
      create_date: service.now(),
    });
    if (audio) takeFiles(service, item.item_id, private_note_id, [audio]);
  });
  return { private_note: presentNote(service, noteRow(request, private_note_id)) };
}

export function editPrivateNote(request: ApiRequest<PersonSession>): NoteReply {
  const { private_note_id, audio, person_id } = managedNote(request);
  // managedNote also lets through notes whose author is gone. Those may be removed, but nobody may
  // put new words into them.
  allow(person_id !== null);
  if (audio) throw refused("A recording has no text.");
  request.db.change("private_note", { private_note_id, text: writtenText(request, "text") });
  return { private_note: presentNote(request.service, noteRow(request, private_note_id)) };
}

/**
 * Needs no more than managedNote, so a note without an author can be removed by whoever has the
 * permission on its post.
 */
export function removePrivateNote(request: ApiRequest<PersonSession>): void {
  const { private_note_id } = managedNote(request);
  request.db.remove("private_note", { private_note_id });
}

/** One's own, or that of a teacher whose account is gone. */
function managedNote(request: ApiRequest<PersonSession>): NoteRow {
  // The post is taken from the stored note, not from the request, so nobody can name a post of
  // their own to reach a note on another.
  const note = noteRow(request, request.parameters.text("private_note_id"));
  const { permissions } = visibleItem(request, note.item_id);
  const isTheirs = note.person_id === null || note.person_id === request.session.personId;
  allow(permissions.is_private_note_button_visible && isTheirs);
  return note;
}

/**
 * Throws instead of returning nothing, so callers can use the row unchecked.
 */
function noteRow({ db }: ApiRequest<PersonSession>, noteId: string): NoteRow {
  const note = db.get<NoteRow>(`${NOTES} WHERE private_note_id = @noteId`, { noteId });
  if (!note) throw gone("This note no longer exists.");
  return note;
}

/**
 * The type isn't stored but follows from whether there is a recording. For a missing author
 * presentPerson fills in an empty id and a general name.
 */
function presentNote(service: Service, note: NoteRow): PrivateNote {
  return {
    private_note_id: note.private_note_id,
    type: note.audio ? "audio" : "text",
    text: note.text ?? undefined,
    audio_url: note.audio ? fileUrl(service, note.audio) : undefined,
    create_date: note.create_date,
    author: presentPerson(service, note),
  };
}
