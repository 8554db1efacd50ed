import { createContext, use } from "react";

interface ConversationContextValue {
  /** Somebody reads it who can't take part. */
  isReadOnly: boolean;
  goToConversation: (id: string) => void;
  showMessageInfo: (messageId: string) => void;
}

/** What everything within one open conversation needs. */
export const ConversationContext = createContext<ConversationContextValue | undefined>(undefined);

export function useConversationContext(): ConversationContextValue {
  const value = use(ConversationContext);
  if (!value) throw new Error("useConversationContext must be used within a ConversationContext");
  return value;
}
