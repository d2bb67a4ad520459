/** Whether the signed-in user (`userUid`) is the creator of the role. */
export const isCreatorRoleOwner = ({
  creatorUid,
  userUid,
}: {
  creatorUid?: string | null;
  userUid?: string | null;
}): boolean => !!creatorUid && creatorUid === userUid;

/**
 * Whether the page of a creator belongs to the signed-in user, who can then edit the page. `uid2`
 * is the user's id in the sibling app.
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
