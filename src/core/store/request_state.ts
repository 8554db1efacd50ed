import type { ApiError } from "../api/api_error";

/** How a request of a store stands; screens show the error and offer the retry. */
export interface RequestState {
  isLoading: boolean;
  error?: ApiError;
  retry?: () => Promise<unknown>;
}
