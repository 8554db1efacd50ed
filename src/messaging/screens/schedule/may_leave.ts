import { stuck } from "../../../core/api/stuck";
import type { RequestState } from "../../../core/store/request_state";

/** Nobody has to wait for a lost line: what was sent goes on, and they hear how it ended. */
export const mayLeave = ({ isLoading }: RequestState): boolean => !isLoading || stuck.count > 0;
