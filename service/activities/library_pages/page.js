// A page of the activity library. It does nothing itself: the console, which shows it in a frame, does all that leaves
// the page, and answers through `nativeBridge`.

const replies = new Map();

/** Resolves with the console's answer. Some messages have none, and what was cancelled has none either. */
function send(action, parameters = {}, control) {
  const box = control?.getBoundingClientRect();
  const messageId = crypto.randomUUID();
  const message = { action, messageId, parameters };
  if (box) Object.assign(message, { x: box.right, y: box.bottom, height: box.height });
  const reply = new Promise((resolve) => replies.set(messageId, resolve));
  // Opened by itself, by a visitor: whoever wants more signs in first.
  if (window.parent === window) {
    const place = parameters.promptId ? `/prompt/${parameters.promptId}` : "";
    window.location.assign(`/#/login/${encodeURIComponent(`/activities/library${place}`)}`);
  } else window.parent.processPromptLibraryMessage?.(message);
  return reply;
}

const cardsOf = (promptId) =>
  [...document.querySelectorAll("[data-prompt-id]")].filter(
    ({ dataset }) => dataset.promptId === promptId || dataset.userPromptId === promptId,
  );

function showCopy(promptId, copyId) {
  for (const card of cardsOf(promptId)) {
    card.dataset.userPromptId = copyId || "";
    card.querySelector(".save")?.setAttribute("aria-pressed", String(Boolean(copyId)));
  }
}

const reload = () => window.location.reload();

/** After the last card the page is asked anew: it says why it is empty, or has more. */
function takeAway(cards) {
  for (const card of cards) card.remove();
  if (cards.length && !document.querySelector(".card")) reload();
}

/** Another page, or this one as it is now, to take parts of it over. */
async function load(address) {
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`The page answers ${reply.status}.`);
  const page = new DOMParser().parseFromString(await reply.text(), "text/html");
  prepare(page);
  return page;
}

/** They say how many activities they hold, and stand above a list that people may have scrolled. */
async function renewCollections() {
  const shown = document.querySelector(".collections");
  const page = shown && (await load(window.location.href).catch(() => undefined));
  if (page) shown.replaceWith(page.querySelector(".collections"));
}

/** In the address, so that whoever comes back finds as many. */
function nameShown() {
  const address = new URL(window.location.href);
  address.searchParams.set("shown", document.querySelectorAll(".grid > li").length);
  window.history.replaceState(null, "", address);
  if (window.parent !== window) void send("followAddress");
}

const lesson = () => document.getElementById("st-prompt-library-lesson-container-data");

window.nativeBridge = {
  respond(messageId, value) {
    replies.get(messageId)?.(value);
    replies.delete(messageId);
  },
  promptWasAddedToCollection: renewCollections,
  promptWasRemovedFromCollection(userPromptId) {
    if (window.location.pathname.includes("/collection/")) takeAway(cardsOf(userPromptId));
    void renewCollections();
  },
  collectionWasDeleted: renewCollections,
  newCollectionWasAdded: renewCollections,
  promptWasDeleted(userPromptId) {
    const isOwnShelf = window.location.pathname.endsWith("/my_library");
    const cards = cardsOf(userPromptId);
    // What they had written themselves has no heart yet, by which they could save it again.
    if (!isOwnShelf && cards.some((card) => card.matches(".card:not(:has(.save))"))) {
      reload();
      return;
    }
    if (isOwnShelf) takeAway(cards);
    else for (const card of cards) showCopy(card.dataset.promptId, "");
    void renewCollections();
  },
  didTryToBookmark() {},
  bookmarkDidSucceed: showCopy,
  requestPresentActivity(libraryPromptId) {
    const [activity] = cardsOf(libraryPromptId);
    return {
      userPromptId: activity?.dataset.userPromptId || undefined,
      containerUserPromptId: lesson()?.dataset.userPromptId || undefined,
      templateItemId: activity?.dataset.templateItemId || undefined,
      previewOnly: false,
    };
  },
};

/** What a press on a control means, by its `data-action`. The activity is that of the card around it. */
const ACTIONS = {
  open: ({ promptId, userPromptId }) => send("viewPromptDetails", { promptId, userPromptId }),
  create: () => send("createNewPrompt"),

  /** Below those that are there, also for who goes on by keys. */
  async showMore(_, link) {
    if (link.ariaBusy) return;
    link.ariaBusy = "true";
    try {
      const page = await load(link.href);
      // None when those that were left have been deleted.
      const further = page.querySelectorAll(".grid > li");
      const next = page.querySelector("[data-action=showMore]");
      document.querySelector(".grid").append(...further);
      if (link === document.activeElement) further[0]?.querySelector("a").focus({ preventScroll: true });
      link.replaceWith(...(next ? [next] : []));
      nameShown();
    } catch {
      link.textContent = "Try Again";
    }
    link.ariaBusy = null;
  },
  collect: ({ userPromptId }) => send("showCollectionPickerForPrompt", { userPromptId }),

  async save({ promptId, userPromptId }, control) {
    if (control.getAttribute("aria-pressed") === "true") {
      const isRemoved = await send("removePromptFromMyLibrary", {
        userPromptId,
        currentUrl: window.location.href,
      });
      if (isRemoved) window.nativeBridge.promptWasDeleted(userPromptId);
      return;
    }
    // The heart answers at once, and takes it back when the console couldn't save. Until then the card has no copy to open.
    control.disabled = true;
    control.setAttribute("aria-pressed", "true");
    showCopy(promptId, await send("bookmarkPrompt", { promptId }));
    control.disabled = false;
  },

  async saveLesson({ promptId, userPromptId }, control) {
    const isSaved = control.getAttribute("aria-pressed") === "true";
    const reply = isSaved
      ? await send("removePromptFromMyLibrary", { userPromptId, currentUrl: window.location.href })
      : await send("bookmarkPrompt", { promptId, showSpinner: true });
    if (reply) reload();
  },
  assignLesson: ({ promptId, userPromptId }) =>
    send("sharePrompt", { promptId, userPromptId, containerId: promptId, shareType: "freeTeacherLesson" }),
  assignContained: ({ promptId, userPromptId }) =>
    send("shareContainedPrompt", { promptId, userPromptId, containerId: lesson().dataset.promptId }),
  preview: ({ promptId, userPromptId }) =>
    send("openItemModalForPreview", { promptId, userPromptId, containerId: lesson().dataset.promptId }),
  lessonMenu({ promptId, userPromptId }, control) {
    const { promptId: containerId, userPromptId: containerUserPromptId, name } = lesson().dataset;
    const { isInSchool, hasEditor } = lesson().dataset;
    const parameters = {
      ...{ promptId, userPromptId, containerId, containerUserPromptId, promptName: name },
      canRemoveFromOrgLibrary: isInSchool === "true",
      showEditorialSettingsOption: hasEditor === "true",
    };
    return send("viewLessonContainerRowMenu", { ...parameters, shareType: "freeTeacherLesson" }, control);
  },

  collectionMenu: (_, control) =>
    send(
      "viewCollectionMenu",
      { promptCollectionId: control.dataset.id, isOwner: control.dataset.owner === "true" },
      control,
    ),
  profileMenu: (_, control) =>
    send("viewPublicProfileMenu", { publicProfileId: control.dataset.id }, control),
  otherProfileMenu: (_, control) =>
    send("viewOtherUserPublicProfileMenu", { publicProfileId: control.dataset.id }, control),
};

document.addEventListener("click", (event) => {
  const control = event.target.closest("[data-action]");
  if (!control) return;
  event.preventDefault();
  const { promptId, userPromptId } = control.closest("[data-prompt-id]")?.dataset ?? {};
  void ACTIONS[control.dataset.action]({ promptId, userPromptId: userPromptId || undefined }, control);
});

/** Within a learning platform the console does less for the pages, which have to know it from one to the next. */
const isInLms = "lms" in document.documentElement.dataset;

function prepare(page) {
  if (!isInLms) return;
  for (const link of page.querySelectorAll('a[href^="/pages/"]')) {
    const address = new URL(link.getAttribute("href"), window.location.href);
    address.searchParams.set("is_lti", "true");
    link.href = address.href;
  }
}

prepare(document);
if (isInLms) {
  document.querySelector(".toolbar")?.addEventListener("formdata", ({ formData }) => {
    formData.set("is_lti", "true");
  });
}

/** What was chosen holds at once; words are sent with Enter. */
document.querySelector(".toolbar")?.addEventListener("change", ({ target, currentTarget }) => {
  if (target.matches("select")) currentTarget.requestSubmit();
});
/** Empty fields stay out of the address. */
document.querySelector(".toolbar")?.addEventListener("formdata", ({ formData }) => {
  for (const [name, value] of [...formData]) if (!value) formData.delete(name);
});
