import type { ServerParams } from "../requests/server_service";
import { serverService } from "../requests/server_service";

// The console's requests as promises. They reject with the `ErrorDict` and tell nobody: that is up to the caller.

export function getReply<Reply>(url: string, params?: ServerParams): Promise<Reply> {
  return new Promise((resolve, reject) => {
    serverService.makeGetRequest<Reply>(url, params, resolve, reject);
  });
}

export function postReply<Reply>(url: string, params?: ServerParams): Promise<Reply> {
  return new Promise((resolve, reject) => {
    serverService.makePostRequest<Reply>(url, params, resolve, reject);
  });
}
