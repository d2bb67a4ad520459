/** HTTP statuses for which repeating the same request is useless. */
export const PERMANENT_ERROR_STATUSES = [400, 403, 404, 410, 413, 422];
