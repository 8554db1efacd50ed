import { Redirect, useSearchParameter } from "../../core/routing/router";

/** Links and printed codes name a post in their query; the console has its screens behind "#". */
export function SharedItemRedirect() {
  const itemId = useSearchParameter("item_id") ?? "";
  const token = useSearchParameter("share_token") ?? "";
  const hash = `/item/${encodeURIComponent(itemId)}/share/${encodeURIComponent(token)}`;
  return <Redirect to={{ pathname: "/", hash }} />;
}

/** The same for an activity. */
export function SharedActivityRedirect() {
  const promptId = useSearchParameter("prompt_id") ?? "";
  const token = useSearchParameter("share_token") ?? "";
  const hash = `/activity/${encodeURIComponent(promptId)}/share_token/${encodeURIComponent(token)}`;
  return <Redirect to={{ pathname: "/", hash }} />;
}
