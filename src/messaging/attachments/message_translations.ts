/*
 * Keeps translations of message texts for as long as the user's data is kept. `of` finds or
 * creates a `Loaded` for a message, language and wording, and its loading goes through
 * `translate`, which sends the bare texts and puts their names back on the answers.
 */
import { Loaded } from "../../core/store/loaded";
import { clearWithUser } from "../../core/store/user_data";
import { ask, gqlDocument } from "../graphql/ask";

const translateText = gqlDocument<{ translations: readonly string[] }>(`
  query translateText($texts: [String!], $targetLang: String!, $messageId: MessageID) {
    translateText(input: { texts: $texts, targetLang: $targetLang, messageId: $messageId }) {
      __typename ... on TranslationPayload { translations } ... on Error { errorType debugMessage }
    }
  }`);

/** Each under a name: that of the message itself, that of its post. */
type MessageTexts = Readonly<Record<string, string>>;
type Translation = Loaded<Readonly<Record<string, string | undefined>>>;

class MessageTranslations {
  readonly #translations = new Map<string, Translation>();

  constructor() {
    clearWithUser(this);
  }

  /** Of these very words: an edited message is translated anew. `ensure` asks for it. */
  of(messageId: string, targetLang: string, texts: MessageTexts): Translation {
    // The wording is part of the key, so an edit can't meet an old translation. The order of the
    // names counts as well: the same texts listed the other way round are loaded separately.
    const key = JSON.stringify([messageId, targetLang, texts]);
    let translation = this.#translations.get(key);
    if (!translation) {
      translation = new Loaded(() => translate(messageId, targetLang, texts), { whenNeeded: true });
      this.#translations.set(key, translation);
    }
    return translation;
  }

  clearUserData(): void {
    this.#translations.clear();
  }
}

/**
 * The service sees a list without names, so place alone ties an answer to its text: for `content`
 * and `itemText`, `translations[1]` belongs to `itemText`. If the list comes back shorter, the
 * names left over get undefined.
 */
async function translate(messageId: string, targetLang: string, texts: MessageTexts) {
  const names = Object.keys(texts);
  const variables = { texts: Object.values(texts), targetLang, messageId };
  const { translations } = await ask(translateText, variables);
  return Object.fromEntries(names.map((name, place) => [name, translations[place]]));
}

export const messageTranslations = new MessageTranslations();
