/**
 * The value of the parameter `from` if the user opened the chat from a role's page in Discover. The
 * back button then skips that page.
 */
export const DISCOVER_ROLE_PAGE_ROUTE = 'discover-role/detail';
