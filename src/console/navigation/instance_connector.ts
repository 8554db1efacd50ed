import { isCreativeToolsURL } from "./creative_tools_url";

interface TabPath {
  path: string;
  isCreativeToolsPath: boolean;
}

/** A question carries a number of its own, which comes back with each answer. */
interface Message {
  question?: "check_for_creative_tools";
  answer?: TabPath;
  id: string;
}

/** Tabs in the background take their time. */
const WAIT_MS = 300;

const channel = "BroadcastChannel" in globalThis ? new BroadcastChannel("instance-connector") : null;

/** Without answers, other tabs would take the work that is open here for lost. Answers the function that stops. */
export function answerOtherTabs(): () => void {
  channel?.addEventListener("message", answer);
  return () => channel?.removeEventListener("message", answer);
}

function answer({ data }: MessageEvent<Message>): void {
  if (data.question !== "check_for_creative_tools") return;
  const path = window.location.hash.slice(1);
  channel?.postMessage({
    id: data.id,
    answer: { path, isCreativeToolsPath: isCreativeToolsURL(path) },
  } satisfies Message);
}

/** What the other open tabs of Kivora show. */
export async function getOtherPaths(): Promise<TabPath[]> {
  if (!channel) throw new Error("No channel available");
  const id = crypto.randomUUID();
  const paths: TabPath[] = [];
  const collect = ({ data }: MessageEvent<Message>) => {
    if (data.id === id && data.answer) paths.push(data.answer);
  };
  channel.addEventListener("message", collect);
  channel.postMessage({ id, question: "check_for_creative_tools" } satisfies Message);
  await new Promise((done) => setTimeout(done, WAIT_MS));
  channel.removeEventListener("message", collect);
  return paths;
}
