import type { ServerParams } from "../requests/server_service";
import { services } from "../services";

// The console's requests as promises. They reject with the `ErrorDict` and tell nobody: that is up to the caller.

export function getReply<Reply>(url: string, params?: ServerParams): Promise<Reply> {
  return new Promise((resolve, reject) => {
    services.serverService.makeGetRequest<Reply>(url, params, resolve, reject);
  });
}

export function postReply<Reply>(url: string, params?: ServerParams): Promise<Reply> {
  return new Promise((resolve, reject) => {
    services.serverService.makePostRequest<Reply>(url, params, resolve, reject);
  });
}
