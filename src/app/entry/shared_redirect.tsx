import { Redirect, useSearchParameter } from "../../core/routing/router";

interface SharedRedirectProps {
  /** The parameter with the id. */
  name: "item_id" | "prompt_id";
  /** What stands between id and token. */
  path: readonly [before: string, between: string];
}

/** Links and printed codes name what is shared in their query; the console has its screens behind "#". */
export function SharedRedirect({ name, path: [before, between] }: SharedRedirectProps) {
  const id = useSearchParameter(name) ?? "";
  const token = useSearchParameter("share_token") ?? "";
  const hash = `/${before}/${encodeURIComponent(id)}/${between}/${encodeURIComponent(token)}`;
  return <Redirect to={{ pathname: "/", hash }} />;
}
