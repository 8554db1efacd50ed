/*
 * Draws one lesson with its activities and the teacher's notes. `lessonPage` works with two ids
 * for each thing, that of the library and that of the reader's copy, and writes both into data
 * attributes, from which `page.js` fills its messages to the console. For each activity it decides
 * whether the original or the reader's changed copy is drawn, and `inMarkdown` turns notes marked
 * as Markdown into HTML.
 */
import { html, raw } from "hono/html";
import { compiler } from "markdown-to-jsx/html";
import { activityRow, viewerOfActivity } from "../../access/activities";
import { isStaff } from "../../people/rights";
import { containedActivities, isChangedCopy } from "../copies";
import type { PageRequest } from "./parts";
import { facts, ICONS, type Markup } from "./parts";

/**
 * A lesson with its activities. What the reader has changed in their copy stands there in place of the original; the rest of
 * the copy follows the lesson whenever it is used. The console writes the ids of new copies into the page, by the id and the
 * classes below.
 */
export function lessonPage(request: PageRequest, id: string): { title: string; body: Markup } {
  const { service, db, session, cards, viewer } = request;
  const lesson = activityRow(service, id);
  // An unknown id, an activity of a class and one that this session may not view all give the same
  // page, so the reader can't tell which it was.
  if (!lesson || lesson.class_id || !viewerOfActivity(db, session, lesson)) {
    const title = "This lesson is no longer in the library.";
    return { title, body: html`<p class="empty">${title}</p>` };
  }
  const [shown] = cards.present([lesson]);
  // Three cases follow from this: empty when the reader holds no copy, another id when they have
  // saved the lesson, and `id` itself when the lesson on show is already their own. In the last
  // case the save button is left out.
  const copyId = cards.copiesOf([id]).get(id) ?? "";
  const changed = containedActivities(service, copyId).filter(isChangedCopy);
  // When the lesson is the reader's own, its activities are their own too. Otherwise a changed
  // copy is matched to its original by `source_id`. Say a lesson holds "p1" and "p2", and the
  // reader's copy holds a changed "c1" and an untouched "c2": "c1" is drawn in place of "p1", but
  // "p2" is drawn itself and its `data-user-prompt-id` stays empty.
  const contained = containedActivities(service, id).map((original) => ({
    original,
    own: copyId === id ? original : changed.find(({ source_id }) => source_id === original.prompt_id),
  }));
  // Must keep the length and order of `contained`, because the list below takes the ids from there
  // by position.
  const activities = cards.present(contained.map(({ original, own }) => own ?? original));
  return {
    title: lesson.name,
    body: html`<section
        class="heading"
        id="st-prompt-library-lesson-container-data"
        data-prompt-id="${id}"
        data-user-prompt-id="${copyId}"
        data-name="${lesson.name}"
        data-has-editor="${String(viewer.personId !== undefined && isStaff(db, viewer.personId))}"
        data-is-in-school="${String(Boolean(shown!.permissions?.can_remove_from_org_library))}"
      >
        <div>
          <h1 dir="auto">${lesson.name}</h1>
          <p dir="auto">${lesson.text}</p>
          ${facts(shown!)}
        </div>
        <button class="button filled" data-action="assignLesson">Assign All Activities</button>
        ${
          copyId !== id
            ? html`<button
                class="icon save"
                data-action="saveLesson"
                aria-pressed="${String(copyId !== "")}"
                aria-label="Save Lesson"
              >
                ${ICONS.save}
              </button>`
            : ""
        }
        <button class="icon" data-action="lessonMenu" aria-label="More Options">${ICONS.more}</button>
      </section>
      <ol class="lesson">
        ${activities.map(
          (activity, place) =>
            html`<li
              class="st-prompt-library-lesson-contained-data"
              data-prompt-id="${contained[place]!.original.prompt_id}"
              data-user-prompt-id="${contained[place]!.own?.prompt_id ?? ""}"
              data-template-item-id="${activity.template_item_id ?? ""}"
            >
              <button class="picture" data-action="preview" aria-label="Preview ${activity.name}">
                ${
                  activity.preview_item?.versioned_asset_base_url
                    ? html`<img src="${activity.preview_item.versioned_asset_base_url}?w=320&h=240" alt="" />`
                    : ""
                }
              </button>
              <div>
                <h2 dir="auto">${activity.name}</h2>
                <p dir="auto">${activity.text}</p>
                ${facts(activity)}
              </div>
              <button class="button" data-action="assignContained">Assign</button>
              <button class="icon" data-action="lessonMenu" aria-label="More Options for ${activity.name}">
                ${ICONS.more}
              </button>
            </li>`,
        )}
      </ol>
      ${
        shown!.teacher_notes
          ? html`<section>
              <h2>Teacher Notes</h2>
              ${shown!.has_markdown_notes ? raw(inMarkdown(shown!.teacher_notes)) : html`<p class="notes" dir="auto">${shown!.teacher_notes}</p>`}
            </section>`
          : ""
      }`,
  };
}

/** By Kivora's editors. */
function inMarkdown(notes: string): string {
  // The result goes into the page through `raw`, without the escaping that `html` does, so tags
  // within the notes have to be kept from being parsed as HTML here. Links open in a new tab,
  // since the page itself may stand in the console's frame.
  return compiler(notes, {
    breaks: true,
    disableParsingRawHTML: true,
    disableFrontmatter: true,
    overrides: { a: { props: { target: "_blank", rel: "noopener noreferrer" } } },
  });
}
