import { observer } from "mobx-react-lite";
import { Children, cloneElement, Component, isValidElement, type ReactNode } from "react";
import { findLinks } from "./find_links";

interface LinkifyProps {
  children?: ReactNode;
  /** For each link. */
  className?: string;
  /** Leaves an address as words when it says no. It may change its mind: the text follows whatever it observes. */
  validate?: (address: string) => boolean;
  /** False draws links that nobody can follow. */
  areLinksActive?: boolean;
}

/** Turns the addresses in its text into links. Should that fail, the text still shows. */
export class Linkify extends Component<LinkifyProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render() {
    return this.state.hasFailed ? this.props.children : <Links {...this.props} />;
  }
}

const Links = observer(function Links({ children, ...options }: LinkifyProps): ReactNode {
  const { className, validate, areLinksActive = true } = options;
  return Children.map(children, (child) => {
    if (typeof child === "string") {
      return findLinks(child).map(({ text, href }, index) =>
        href && (validate?.(text) ?? true) ? (
          <a
            // eslint-disable-next-line react/no-array-index-key -- a text's parts stay where they are
            key={index}
            href={areLinksActive ? href : undefined}
            className={className}
            target="_blank"
            rel="noopener noreferrer"
          >
            {text}
          </a>
        ) : (
          text
        ),
      );
    }
    if (!isValidElement<{ children?: ReactNode }>(child) || child.type === "a") return child;
    if (child.props.children === undefined) return child;
    return cloneElement(child, undefined, <Links {...options}>{child.props.children}</Links>);
  });
});
