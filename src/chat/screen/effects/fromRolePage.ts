/** The page of a role that is not the user's own yet. A chat that took its place leads past it. */
export const FROM_ROLE_PAGE = 'discover-role/detail';
