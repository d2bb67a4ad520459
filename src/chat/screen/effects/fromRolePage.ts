/**
 * The parameter `from` of chats that were opened on a role's page in Discover. Going back from them
 * skips that page.
 */
export const FROM_ROLE_PAGE = 'discover-role/detail';
