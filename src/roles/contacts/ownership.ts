export const isCreatorRoleOwner = ({
  creatorUid,
  userUid,
}: {
  creatorUid?: string | null;
  userUid?: string | null;
}): boolean => !!creatorUid && creatorUid === userUid;

/**
 * Whether to let the signed-in user edit. True for the creator of a role. `uid2` is the user's id
 * in the sibling app Tascal.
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
