/*
 * Checks how the pages of a post are opened, edited, copied and undone, through the public methods
 * of DrawingState. Each change returns a new state, so the tests chain calls and compare an
 * earlier state with a later one. The question store is the real one and is shared by all states:
 * pushes take a snapshot of it, undo and redo write one back, and several tests therefore look at
 * the store rather than at the returned state. That shared store is emptied before each test.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { loggingService } from "../../core/logging/logging_service";
import type { CanvasSceneData, SavedObject } from "../page_format/canvas_scene_data";
import { createDefaultQuestion } from "../questions/convert_question";
import { questionStore } from "../questions/question_store";
import { DrawingState } from "./drawing_state";
import { emptyCaption, emptyPageData } from "./page_data";

/**
 * Silences the expected errors and records their arguments, so that a test can also check what was
 * logged.
 */
const logged = vi.spyOn(loggingService, "error").mockImplementation(() => {});

beforeEach(() => {
  questionStore.clear();
  logged.mockClear();
});

/**
 * Without arguments this equals what emptySceneData returns, so it doubles as the expected value
 * for a blank page.
 */
function scene(...objects: SavedObject[]): CanvasSceneData {
  return { backgroundColor: "#ffffff", objects };
}

const drawing = scene({ type: "path" });

/**
 * The ids carry the prefix that isPageId asks for, so fromPages keeps them and the tests can name
 * pages. No page is asked for, so the first one is on screen.
 */
function pagesNamed(...names: string[]): DrawingState {
  return DrawingState.fromPages(names.map((name) => ({ id: `item_page.${name}`, fabricData: scene() })));
}

/** The pages in order, the one on screen in brackets. */
function shown(state: DrawingState): string {
  const name = (id: string) => id.replace("item_page.", "");
  return state.pageIdList.map((id) => (id === state.currentPageId ? `[${name(id)}]` : name(id))).join(" ");
}

describe("opening a post", () => {
  it("starts with one empty white page and nothing to undo", () => {
    const state = DrawingState.empty();
    expect(state.currentPageId).toMatch(/^item_page\.[0-9a-f-]{36}$/);
    expect(state.currentFabricData()).toEqual(scene());
    expect([state.numPages, state.isEmpty, state.canUndo, state.canRedo]).toEqual([1, true, false, false]);
    expect(DrawingState.fromPages([]).isEmpty).toBe(true);
  });

  it("keeps the content of every page, whatever is wrong with one of them", () => {
    // Three pages get a generated id: the one without the prefix, the second "item_page.a", which
    // would otherwise overwrite the first, and the one with no id. The page whose data have no
    // objects list keeps its id and gets an empty scene.
    const state = DrawingState.fromPages(
      [
        { id: "item_page.a", fabricData: drawing },
        { id: "a wrong id", fabricData: drawing },
        { id: "item_page.a", fabricData: drawing },
        { fabricData: drawing },
        { id: "item_page.b", fabricData: {} as CanvasSceneData },
        { id: "item_page.c", fabricData: drawing, isDirty: true },
      ],
      "a wrong id",
    );
    expect(state.pageIdList.map((id) => state.currentFabricData(id).objects.length)).toEqual([
      1, 1, 1, 1, 0, 1,
    ]);
    // A page counts as dirty when its id was replaced or when it came in dirty. The page with
    // broken data keeps its id "item_page.b" and stays clean.
    expect(state.pageIdList.map((id) => state.isPageDirty(id))).toEqual([
      false,
      true,
      true,
      true,
      false,
      true,
    ]);
    // The wanted page is looked up by the id it came with, so "a wrong id" still leads to the
    // second page under its new id.
    expect(state.currentPageIndex).toBe(1);
    // Errors may carry page ids but not what is on a page; "path" is the type of the drawn object.
    expect(JSON.stringify(logged.mock.calls)).not.toContain("path");
  });

  it("reads back what autosave kept", () => {
    const state = pagesNamed("a", "b").pushFabricData(drawing);
    const again = DrawingState.fromPages(state.toPages(), "item_page.b");
    expect(again.toPages()).toEqual(state.toPages());
    expect(shown(again)).toBe("a [b]");
  });

  it("makes a page of each image", () => {
    const state = DrawingState.fromImages([["item_page.a", { type: "image" }]]);
    expect(state.currentFabricData()).toEqual(scene({ type: "image" }));
    expect(state.isPageDirty("item_page.a")).toBe(true);
  });
});

describe("undo over all pages", () => {
  it("shows the page whose change it takes back", () => {
    // Switching to b adds no step. The last step is still the drawing on a, and its formerPageId
    // sends undo back there; redo goes by the currentPageId of the step it arrives at.
    const drawn = pagesNamed("a", "b").pushFabricData(drawing).switchPageTo("item_page.b");
    const undone = drawn.undo();
    expect([shown(undone), undone.currentFabricData().objects.length]).toEqual(["[a] b", 0]);
    const redone = undone.switchPageTo("item_page.b").redo();
    expect([shown(redone), redone.currentFabricData()]).toEqual(["[a] b", drawing]);
    expect([undone.canUndo, redone.canRedo]).toEqual([false, false]);
  });

  it("takes back added, deleted and moved pages", () => {
    const start = pagesNamed("a", "b", "c").switchPageTo("item_page.b");
    // The pages left are a and c, and b had index 1, so the page now at index 1 is shown: c. The
    // data of b stay in pagesData, which is how undo can bring it back.
    const deleted = start.deleteCurrentPage();
    expect(shown(deleted)).toBe("a [c]");
    expect(shown(deleted.undo())).toBe("a [b] c");
    expect(shown(deleted.undo().redo())).toBe("a [c]");

    // Without an index a blank page goes to the end, here index 3, and not behind the page on
    // screen as a pasted or duplicated one does.
    const added = start.insertBlankPage();
    expect([added.numPages, added.currentPageIndex]).toEqual([4, 3]);
    expect(shown(added.undo())).toBe("a [b] c");

    const moved = start.reorderPages(["item_page.c", "item_page.a", "item_page.b"]);
    expect(shown(moved)).toBe("c a [b]");
    expect(shown(moved.undo())).toBe("a [b] c");
  });

  it("goes back a hundred steps", () => {
    let state = DrawingState.empty();
    // The empty start and 101 pushes make 102 states, but 100 undos is the limit. The start has
    // dropped out by then, and the oldest state within reach is the push with step 0.
    for (let step = 0; step < 101; step += 1) state = state.pushFabricData(scene({ type: "path", step }));
    let steps = 0;
    for (; state.canUndo; steps += 1) state = state.undo();
    expect([steps, state.currentFabricData().objects[0].step]).toEqual([100, 0]);
  });

  it("puts back the questions of that moment", () => {
    const question = createDefaultQuestion({});
    questionStore.setQuestion(question);
    const asked = DrawingState.empty().pushFabricData(
      scene({ type: "kivoraQuestionWidget", questionId: question.questionId }),
    );
    questionStore.setResponse(question.questionId, ["A"]);
    // Storing a response adds no step by itself. Pushing the same scene again records the answer,
    // so that undo has a snapshot without it and redo one with it.
    const answered = asked.pushFabricData(asked.currentFabricData());

    const undone = answered.undo();
    expect([questionStore.getAllQuestions(), questionStore.getAllResponses()]).toEqual([
      { [question.questionId]: question },
      {},
    ]);
    undone.redo();
    expect(questionStore.getResponse(question.questionId)?.response).toEqual(["A"]);
  });
});

describe("pages", () => {
  it.each([
    ["a", "[b] c"],
    ["b", "a [c]"],
    ["c", "a [b]"],
  ])("shows the neighbour once %s is deleted", (name, expected) => {
    expect(shown(pagesNamed("a", "b", "c").switchPageTo(`item_page.${name}`).deleteCurrentPage())).toBe(
      expected,
    );
  });

  it("never deletes the last page, and reorders only the pages there are", () => {
    const one = pagesNamed("a");
    expect(one.deleteCurrentPage()).toBe(one);
    const two = pagesNamed("a", "b");
    expect(two.reorderPages(["item_page.a"])).toBe(two);
    // The list has the right length but names a twice and b not at all. Sorted, it differs from
    // the present ids, so the same state comes back and no step is added.
    expect(two.reorderPages(["item_page.a", "item_page.a"])).toBe(two);
  });

  it("gives a new page the settings of the one on screen", () => {
    const wide = scene();
    wide.kivoraPageSettings = { fixedAspectRatio: 16 / 9 };
    const state = DrawingState.fromSingleFabricData(wide).insertBlankPage(0, { canDelete: true });
    expect(state.currentPageIndex).toBe(0);
    expect(state.currentFabricData().kivoraPageSettings).toEqual({
      fixedAspectRatio: 16 / 9,
      canDelete: true,
    });
  });

  it("knows an empty page", () => {
    const marker = { type: "rect", kivoraImplicitBounds: true };
    const isEmpty = (fabricData: CanvasSceneData, videoData = null as object | null) =>
      DrawingState.fromSinglePageData({ ...emptyPageData(), fabricData, videoData }).isEmpty;
    // The marker counts as no content when it is the sole object, and video data without any keys
    // count as no video.
    expect([isEmpty(scene(marker)), isEmpty(scene(), {})]).toEqual([true, true]);
    expect([
      isEmpty(drawing),
      isEmpty(scene(marker, { type: "path" })),
      isEmpty(scene(), { videoId: "v" }),
    ]).toEqual([false, false, false]);
  });

  it("gives a page its link id once, and finds the page by it even when it is deleted", () => {
    const state = pagesNamed("a", "b");
    const linkRefId = state.getLinkRefIdFromPageId("item_page.a")!;
    // The id is written into the page record that states share, without a push. The second call
    // finds it there, and there is still nothing to undo.
    expect([state.getLinkRefIdFromPageId("item_page.a"), state.canUndo]).toEqual([linkRefId, false]);
    expect(state.isPageDirty("item_page.a")).toBe(true);
    expect(state.deleteCurrentPage().getPageIdFromLinkRefId(linkRefId)).toBe("item_page.a");
  });
});

describe("copying a page with questions", () => {
  const question = createDefaultQuestion({ questionText: "Which?", pageId: "item_page.a" });
  const page = scene(
    { type: "kivoraQuestionDropZone", questionId: question.questionId },
    { type: "textbox", labelForQuestionId: question.questionId },
    { type: "textbox", responseForQuestionId: question.questionId },
    { type: "kivoraQuestionWidget", questionId: "not in the store" },
    { type: "kivoraShortcut", guid: 7 },
  );

  function expectIndependentCopy(state: DrawingState): void {
    const copies = Object.values(questionStore.getAllQuestions()).filter(
      ({ questionId }) => questionId !== question.questionId,
    );
    // Three objects refer to the question, yet exactly one copy may appear in the store, and all
    // three must point to it.
    expect(copies).toEqual([{ ...question, questionId: expect.any(String), pageId: state.currentPageId }]);
    const [{ questionId }] = copies;
    expect(state.currentFabricData().objects).toEqual([
      { type: "kivoraQuestionDropZone", questionId },
      { type: "textbox", labelForQuestionId: questionId },
      { type: "textbox", responseForQuestionId: questionId },
      { type: "kivoraQuestionWidget", questionId: null },
      { type: "kivoraShortcut", guid: null },
    ]);
  }

  it("duplicates them with the page, and deletes only the copies with the copy", () => {
    questionStore.setQuestion(question);
    const state = DrawingState.fromSingleFabricData(page).duplicateCurrentPage();
    expectIndependentCopy(state);
    // Called for its effect on the store: deleting a page removes the questions that its widgets
    // and drop zones refer to.
    state.deleteCurrentPage();
    expect(questionStore.getAllQuestions()).toEqual({ [question.questionId]: question });
  });

  // The store is empty here, so the question has to come from relatedQuestions. The scene is
  // cloned before its ids are changed, which leaves the copied page fit for the next paste.
  it("pastes them any number of times", () => {
    const caption = { ...emptyCaption(), text: "Plants" };
    const copy = { fabricData: page, captionData: caption, relatedQuestions: [question] };
    const paste = (replace: boolean) =>
      pagesNamed("a", "b").insertPageFromFabricData(copy, { canDelete: true }, replace);
    const inserted = paste(false);
    expectIndependentCopy(inserted);
    expect([inserted.currentPageIndex, inserted.numPages, inserted.currentCaptionData()]).toEqual([
      1,
      3,
      caption,
    ]);

    // Otherwise the copy from the first paste would be counted along with the second.
    questionStore.clear();
    const replaced = paste(true);
    expectIndependentCopy(replaced);
    expect(shown(replaced)).toBe("[a] b");
    expect(replaced.isPageDirty(replaced.currentPageId)).toBe(true);
  });
});

describe("retyping the heading of a drag-and-drop question", () => {
  const question = createDefaultQuestion({ questionText: "Which fly?" });
  // The leading null stands for a gap in the objects list, which a push has to get past.
  const pageWith = (...headings: string[]) =>
    scene(
      null as unknown as SavedObject,
      { type: "kivoraQuestionDropZone", questionId: question.questionId },
      ...headings.map((text) => ({ type: "textbox", text, labelForQuestionId: question.questionId })),
    );
  const asked = () => questionStore.getQuestion(question.questionId)?.questionText;
  // The returned function runs after each test and sets the flag back for the others.
  beforeEach(() => {
    questionStore.takesAnswers = false;
    questionStore.setQuestion(question);
    return () => (questionStore.takesAnswers = true);
  });

  it("changes what is asked, in one step with the page", () => {
    // Opened with fromPages because that takes the stored questions into the first step.
    // fromSingleFabricData starts with none, and undo would then empty the store.
    const page = { fabricData: pageWith("Which fly?") };
    const state = DrawingState.fromPages([page]).pushFabricData(pageWith("Which swim?"));
    expect(asked()).toBe("Which swim?");
    state.undo();
    expect(asked()).toBe("Which fly?");
  });

  // Each row gives the headings before and after a push, then the question text expected. The text
  // follows the first box that matched it before: with two boxes reading "Which fly?", changing
  // the first changes the question and changing the second does not. A box that is gone, or holds
  // just a zero-width space, leaves the question as it was.
  it.each<[what: string, before: string[], after: string[], asked: string]>([
    ["a copy has got other words", ["Which fly?", "Which fly?"], ["Which fly?", "Drag them!"], "Which fly?"],
    [
      "the heading, but no copy of it",
      ["Which fly?", "Which fly?"],
      ["Which swim?", "Which fly?"],
      "Which swim?",
    ],
    ["the heading beside such a copy", ["Which fly?", "Drag!"], ["Which swim?", "Drag!"], "Which swim?"],
    ["the copy that an edit has reached", ["Fly?", "Which fly?"], ["Fly?", "Which swim?"], "Which swim?"],
    ["the heading, which is cut out beside such a copy", ["Which fly?", "Drag!"], ["Drag!"], "Which fly?"],
    ["another object, where they differ already", ["Which swim?"], ["Which swim?"], "Which fly?"],
    ["the heading, which is cut out", ["Which fly?"], [], "Which fly?"],
    ["the heading, which is emptied", ["Which fly?"], ["\u200B"], "Which fly?"],
  ])("%s", (_, before, after, expected) => {
    DrawingState.fromSingleFabricData(pageWith(...before)).pushFabricData(pageWith(...after));
    expect(asked()).toBe(expected);
  });

  it("is an answer's own matter on a student's page", () => {
    questionStore.takesAnswers = true;
    DrawingState.fromSingleFabricData(pageWith("Which fly?")).pushFabricData(pageWith("My birds"));
    expect(asked()).toBe("Which fly?");
  });
});
