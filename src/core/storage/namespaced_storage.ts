import { isMobileWebviewApp } from "../environment/environment";
import { NativeBridge, NativeNamespace } from "../host/native_bridge";
import { captureException } from "../tracking/error_reporting";

/** Keeps JSON values over reloads: in the phone app's own storage, or else in that of the browser. */
export class NamespacedStorage {
  readonly #storage = isMobileWebviewApp() ? hostStorage : webStorage;

  constructor(
    readonly namespace: string,
    /** The phone app keeps these values in the device's secure storage. */
    readonly secure = false,
    /** Stored keys then don't read as plain words. */
    readonly hashKeys = true,
  ) {}

  /** Null when there is nothing, undefined when what is there can't be read. */
  async getItem<Value>(key: string): Promise<Value | null | undefined> {
    const storageKey = this.#storageKey(key);
    const text = await this.#storage.getItem(storageKey, this.secure);
    if (text === null) return null;
    try {
      return JSON.parse(text) as Value;
    } catch (error) {
      const value = this.secure ? undefined : String(text).slice(0, 10);
      const valueType = Array.isArray(text) ? "array" : typeof text;
      captureException(error, { errorContext: { key, storageKey, value, valueType } });
      return undefined;
    }
  }

  async setItem(key: string, value: unknown): Promise<void> {
    await this.#storage.setItem(this.#storageKey(key), JSON.stringify(value), this.secure);
  }

  async removeItem(key: string): Promise<void> {
    await this.#storage.removeItem(this.#storageKey(key), this.secure);
  }

  async clear(): Promise<void> {
    await this.#storage.clear(this.#prefix, this.secure);
  }

  get #prefix(): string {
    return `${this.hashKeys ? initialsOf(this.namespace) : this.namespace}-`;
  }

  #storageKey(key: string): string {
    const plainKey = `${this.namespace}-${key}`;
    return this.hashKeys ? this.#prefix + hashOf(plainKey) : plainKey;
  }
}

/** "accountSwitcherV3" becomes "ASV3". Stored values are lost when this or the hash changes. */
function initialsOf(namespace: string): string {
  const words = namespace.match(/\d+|[A-Z]?[a-z]+|[A-Z]/g) ?? [];
  return words.map((word) => word[0]!.toUpperCase()).join("");
}

function hashOf(text: string): string {
  let hash = 0;
  for (let index = 0; index < text.length; index++) hash = (31 * hash + text.charCodeAt(index)) | 0;
  return Math.abs(hash).toString(36);
}

const webStorage = {
  async getItem(key: string): Promise<string | null> {
    return localStorage.getItem(key);
  },
  async setItem(key: string, text: string): Promise<void> {
    localStorage.setItem(key, text);
  },
  async removeItem(key: string): Promise<void> {
    localStorage.removeItem(key);
  },
  async clear(prefix: string): Promise<void> {
    for (const key of Object.keys(localStorage)) if (key.startsWith(prefix)) localStorage.removeItem(key);
  },
};

/** A host without the action has nothing stored and keeps nothing. */
async function askHost(action: string, parameters: Record<string, unknown>): Promise<unknown> {
  const message = { namespace: NativeNamespace.LocalStorage, action, parameters };
  return NativeBridge.canSendMessage(message) ? NativeBridge.sendMessage(message) : null;
}

const hostStorage = {
  async getItem(key: string, secure: boolean): Promise<string | null> {
    return ((await askHost("getItem", { key, secure })) ?? null) as string | null;
  },
  async setItem(key: string, value: string, secure: boolean): Promise<void> {
    await askHost("setItem", { key, value, secure });
  },
  async removeItem(key: string, secure: boolean): Promise<void> {
    await askHost("removeItem", { key, secure });
  },
  async clear(namespacePrefix: string, secure: boolean): Promise<void> {
    await askHost("clear", { namespacePrefix, secure });
  },
};
