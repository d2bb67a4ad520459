/** Whether the signed-in user (`userUid`) is the creator of the role. */
export const isCreatorRoleOwner = ({
  creatorUid,
  userUid,
}: {
  creatorUid?: string | null;
  userUid?: string | null;
}): boolean => !!creatorUid && creatorUid === userUid;

/**
 * Whether to show the signed-in user the buttons to edit the page of a creator. True if the page is
 * the user's own. `uid2` is the user's id in the sibling app Tascal.
 */
export const showRoleEdit = ({
  creator,
  userId,
  uid2,
}: {
  creator?: string | null;
  userId?: string | null;
  uid2?: string | null;
}): boolean => !!creator && (creator === userId || creator === uid2);
