import { loggingService } from "../../core/logging/logging_service";
import { HistoryStack } from "../history/history_stack";
import type { CanvasSceneData, PageSettings, SavedObject } from "../page_format/canvas_scene_data";
import type { Question, QuestionMap, QuestionResponseMap } from "../questions/question";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { questionStore } from "../questions/question_store";
import { renewCopiedObjects } from "./copied_questions";
import { takeOverHeadings } from "./retyped_headings";
import {
  emptyCaption,
  emptyPageData,
  emptySceneData,
  generateLinkRefId,
  generatePageId,
  isPageId,
  isValidSceneData,
  type CaptionData,
  type PageData,
  type PageRecord,
  type VideoData,
} from "./page_data";

const MAX_UNDO_STEPS = 100;

interface PastedPage {
  fabricData: CanvasSceneData;
  captionData: CaptionData;
  relatedQuestions?: readonly Question[];
}

interface DrawingHistoryEntry {
  questions: QuestionMap;
  questionResponses: QuestionResponseMap;
  /** On screen when the change was made: undo shows it again. */
  formerPageId: string;
  /** On screen after it. */
  currentPageId: string;
  pageIdList: string[];
  /** Also the pages deleted since the post was opened, so that undo finds them. */
  pagesData: Record<string, PageData>;
}

/**
 * The pages of a post while they are edited, with one undo history over all of them.
 *
 * A value: each change gives a new state. Records are shared between states and compared by identity, so a page whose
 * data are still the same objects has not changed. Questions live in the question store; each step of the history keeps
 * a copy of them, and undo and redo put it back.
 */
export class DrawingState {
  private constructor(
    readonly _history: HistoryStack<DrawingHistoryEntry>,
    readonly _currentPageId: string,
  ) {}

  static #start(start: Omit<DrawingHistoryEntry, "formerPageId">): DrawingState {
    const entry = { ...start, formerPageId: start.currentPageId };
    return new DrawingState(HistoryStack.fromElement(entry, MAX_UNDO_STEPS), entry.currentPageId);
  }

  static generatePageId = generatePageId;

  static empty(): DrawingState {
    return DrawingState.fromSinglePageData(emptyPageData());
  }

  static fromSingleFabricData(fabricData: CanvasSceneData): DrawingState {
    return DrawingState.fromSinglePageData({ ...emptyPageData(), fabricData });
  }

  static fromSinglePageData(pageData: PageData): DrawingState {
    if (!isValidSceneData(pageData.fabricData)) {
      console.error("DrawingState: Invalid canvas data; creating empty item");
      return DrawingState.empty();
    }
    const pageId = generatePageId();
    return DrawingState.#start({
      questions: {},
      questionResponses: {},
      currentPageId: pageId,
      pageIdList: [pageId],
      pagesData: { [pageId]: pageData },
    });
  }

  /** The questions of these pages must be in the question store already. */
  static fromPages(pages: readonly Partial<PageRecord>[], currentPageId?: string): DrawingState {
    if (!Array.isArray(pages) || pages.length === 0) {
      loggingService.error("DrawingState: Invalid pages data; creating empty drawing state");
      return DrawingState.empty();
    }
    const pagesData: Record<string, PageData> = {};
    let shownPageId: string | undefined;
    for (const page of pages as readonly Partial<PageRecord>[]) {
      const isUsableId = isPageId(page.id) && !Object.hasOwn(pagesData, page.id);
      const pageId = isUsableId ? page.id! : generatePageId();
      if (page.id && !isUsableId) {
        loggingService.error("DrawingState: Invalid page id; giving the page a new one", {
          pageId: page.id,
          newPageId: pageId,
        });
      }
      if (page.id && page.id === currentPageId) shownPageId ??= pageId;
      pagesData[pageId] = {
        fabricData: validSceneData(page, pageId),
        videoData: page.videoData ?? null,
        captionData: page.captionData ?? emptyCaption(),
        linkRefId: page.linkRefId,
        overrideIsDirty: !isUsableId || page.isDirty === true,
      };
    }
    const pageIdList = Object.keys(pagesData);
    return DrawingState.#start({
      questions: questionStore.getAllQuestions(),
      questionResponses: questionStore.getAllResponses(),
      currentPageId: shownPageId ?? pageIdList[0],
      pageIdList,
      pagesData,
    });
  }

  /** A page for each pair of page id and object. */
  static fromImages(entries: Iterable<readonly [pageId: string, object: SavedObject]>): DrawingState {
    return DrawingState.fromPages(
      Array.from(entries, ([id, object]) => ({
        id,
        fabricData: { ...emptySceneData(), objects: [object] },
        isDirty: true,
      })),
    );
  }

  // What there is

  get pageIdList(): readonly string[] {
    return this._current.pageIdList;
  }

  get numPages(): number {
    return this.pageIdList.length;
  }

  get currentPageId(): string {
    return this._currentPageId;
  }

  get currentPageIndex(): number {
    return this.pageIdList.indexOf(this._currentPageId);
  }

  currentFabricData(pageId = this._currentPageId): CanvasSceneData {
    return this._current.pagesData[pageId].fabricData;
  }

  currentVideoData(pageId = this._currentPageId): VideoData | null {
    return this._current.pagesData[pageId].videoData;
  }

  currentCaptionData(pageId = this._currentPageId): CaptionData {
    return this._current.pagesData[pageId].captionData;
  }

  currentLinkRefId(pageId = this._currentPageId): string | undefined {
    return this._current.pagesData[pageId].linkRefId;
  }

  getPageIdFromLinkRefId(linkRefId: string): string | undefined {
    const { pagesData } = this._current;
    return Object.keys(pagesData).find((pageId) => pagesData[pageId].linkRefId === linkRefId);
  }

  /** Gives the page a link id when it has none yet. That is no step of the history: undo must not break links. */
  getLinkRefIdFromPageId(pageId: string): string | undefined {
    const page = this._current.pagesData[pageId] as PageData | undefined;
    if (page && !page.linkRefId) {
      page.linkRefId = generateLinkRefId();
      page.overrideIsDirty = true;
    }
    return page?.linkRefId;
  }

  get isEmpty(): boolean {
    return this.pageIdList.every((pageId) => this.isPageEmpty(pageId));
  }

  isPageEmpty(pageId: string): boolean {
    const { videoData, fabricData } = this._current.pagesData[pageId];
    const hasVideo = Object.keys(videoData ?? {}).length > 0;
    // The invisible marker of the page's area is no content.
    const [first, ...others] = fabricData.objects;
    return !hasVideo && others.length === 0 && (!first || first.kivoraImplicitBounds === true);
  }

  isPageDirty(pageId: string): boolean {
    const { isDirty, overrideIsDirty } = this._current.pagesData[pageId];
    return Boolean(isDirty || overrideIsDirty);
  }

  /** What autosave keeps and `fromPages` reads back. */
  toPages(): PageRecord[] {
    return this.pageIdList.map((id) => {
      const { fabricData, videoData, captionData, linkRefId } = this._current.pagesData[id];
      return { id, fabricData, videoData, captionData, linkRefId, isDirty: this.isPageDirty(id) };
    });
  }

  // Pages

  /** No step of the history: undo goes to the page that it changes. */
  switchPageTo(pageId: string): DrawingState {
    return new DrawingState(this._history, pageId);
  }

  insertBlankPage(index = this.numPages, pageSettings?: PageSettings): DrawingState {
    const page = emptyPageData();
    page.fabricData.kivoraPageSettings = { ...this.currentFabricData().kivoraPageSettings, ...pageSettings };
    return this.#insertPage(generatePageId(), page, index);
  }

  /** Pastes a copied page, after the page on screen or in its place. */
  insertPageFromFabricData(
    { fabricData, captionData, relatedQuestions = [] }: PastedPage,
    pageSettings?: PageSettings,
    replaceCurrent = false,
  ): DrawingState {
    const pageId = replaceCurrent ? this._currentPageId : generatePageId();
    const copy = copyOfScene(fabricData, pageSettings);
    renewCopiedObjects(copy.objects, pageId, (id) =>
      relatedQuestions.find(({ questionId }) => questionId === id),
    );
    // Else a stored post would keep the blank page that it replaces.
    const page = { ...emptyPageData(), fabricData: copy, captionData, isDirty: true };
    return replaceCurrent ? this.#push(this.#withPage(pageId, page)) : this.#insertPage(pageId, page);
  }

  duplicateCurrentPage(pageSettings?: PageSettings): DrawingState {
    const pageId = generatePageId();
    const { fabricData, ...page } = this._currentPageData;
    const copy = copyOfScene(fabricData, pageSettings);
    renewCopiedObjects(copy.objects, pageId, (id) => questionStore.getQuestion(id));
    return this.#insertPage(pageId, {
      ...structuredClone(page),
      fabricData: copy,
      linkRefId: generateLinkRefId(),
    });
  }

  get canDeleteCurrentPage(): boolean {
    return this.numPages > 1;
  }

  deleteCurrentPage(): DrawingState {
    if (!this.canDeleteCurrentPage) return this;
    for (const object of this.currentFabricData().objects) {
      if (isQuestionWidget(object) || isQuestionDropZone(object))
        questionStore.removeQuestion(object.questionId);
    }
    const pageIdList = this.pageIdList.filter((pageId) => pageId !== this._currentPageId);
    const currentPageId = pageIdList[Math.min(this.currentPageIndex, pageIdList.length - 1)];
    return this.#push({ pageIdList, currentPageId });
  }

  /** Only the same pages in another order: a list from before an added or deleted page changes nothing. */
  reorderPages(pageIds: readonly string[]): DrawingState {
    const isSameSet = JSON.stringify([...pageIds].sort()) === JSON.stringify([...this.pageIdList].sort());
    return isSameSet ? this.#push({ pageIdList: [...pageIds] }) : this;
  }

  // Changes of the page on screen

  pushFabricData(fabricData: CanvasSceneData): DrawingState {
    takeOverHeadings(this.currentFabricData(), fabricData);
    return this.#changePage({ fabricData });
  }

  pushCaptionData(captionData: CaptionData): DrawingState {
    return this.#changePage({ captionData });
  }

  // History

  get canUndo(): boolean {
    return this._history.canGoBackward();
  }

  get canRedo(): boolean {
    return this._history.canGoForward();
  }

  get lengthOfHistoryStack(): number {
    return this._history.length();
  }

  /** Shows the page whose change it takes back, whichever page was on screen. */
  undo(): DrawingState {
    return DrawingState.#arriveAt(this._history.backward(), this._current.formerPageId);
  }

  redo(): DrawingState {
    const history = this._history.forward();
    return DrawingState.#arriveAt(history, history.current()!.currentPageId);
  }

  static #arriveAt(history: HistoryStack<DrawingHistoryEntry>, currentPageId: string): DrawingState {
    const { questions, questionResponses } = history.current()!;
    questionStore.refresh(questions, questionResponses);
    return new DrawingState(history, currentPageId);
  }

  get _current(): DrawingHistoryEntry {
    return this._history.current()!;
  }

  get _currentPageData(): PageData {
    return this._current.pagesData[this._currentPageId];
  }

  #changePage(change: Partial<PageData>): DrawingState {
    return this.#push(
      this.#withPage(this._currentPageId, { ...this._currentPageData, ...change, isDirty: true }),
    );
  }

  #insertPage(pageId: string, page: PageData, index = this.currentPageIndex + 1): DrawingState {
    const pageIdList = [...this.pageIdList];
    pageIdList.splice(index, 0, pageId);
    return this.#push({ ...this.#withPage(pageId, page), pageIdList, currentPageId: pageId });
  }

  #withPage(pageId: string, page: PageData): Pick<DrawingHistoryEntry, "pagesData"> {
    return { pagesData: { ...this._current.pagesData, [pageId]: page } };
  }

  #push(change: Partial<DrawingHistoryEntry>): DrawingState {
    const entry = {
      ...this._current,
      formerPageId: this._currentPageId,
      currentPageId: this._currentPageId,
      ...change,
      questions: questionStore.getAllQuestions(),
      questionResponses: questionStore.getAllResponses(),
    };
    return new DrawingState(this._history.push(entry), entry.currentPageId);
  }
}

/** One broken page must not cost the others their content. */
function validSceneData({ fabricData }: Partial<PageRecord>, pageId: string): CanvasSceneData {
  if (isValidSceneData(fabricData)) return fabricData;
  loggingService.error("DrawingState: Invalid canvas data; creating empty page", { pageId });
  return emptySceneData();
}

function copyOfScene(fabricData: CanvasSceneData, pageSettings: PageSettings | undefined): CanvasSceneData {
  const copy = structuredClone(fabricData);
  copy.kivoraPageSettings = { ...copy.kivoraPageSettings, ...pageSettings };
  return copy;
}
