/** Shows the record with the id, whatever its kind. */
export function objectAddress(id: string): string {
  return `#/admin/dynamo_browser?objectId=${encodeURIComponent(id)}`;
}
