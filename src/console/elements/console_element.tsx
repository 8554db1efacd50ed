import { Suspense, type ComponentType } from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { ErrorBoundary } from "../../design/core/error_boundary";

/**
 * A part of a screen that belongs to another feature. It comes in a script of its own, and where it can't be loaded or
 * drawn its place stays empty, while all around it goes on working:
 *
 *     const ProgressBanner = consoleElement("ProgressBanner", () => import("./progress_banner"));
 */
export function consoleElement<Props extends object>(
  /** Tells in the reports which one has failed. */
  name: string,
  load: () => Promise<{ default: ComponentType<Props> }>,
): ComponentType<Props> {
  const Content = lazyComponent(load) as unknown as ComponentType<Props>;
  return function ConsoleElement(props) {
    return (
      <ErrorBoundary name={name}>
        <Suspense>
          <Content {...props} />
        </Suspense>
      </ErrorBoundary>
    );
  };
}
