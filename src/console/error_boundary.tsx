export { ErrorBoundary } from "../design/dialogs/error_boundary";
