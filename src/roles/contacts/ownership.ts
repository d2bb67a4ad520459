export const isCreatorRoleOwner = ({
  creatorUid,
  userUid,
}: {
  creatorUid?: string | null;
  userUid?: string | null;
}): boolean => !!creatorUid && creatorUid === userUid;

/** Whether a creator's page is the user's own, under either of the user's accounts. */
export const showRoleEdit = ({
  creator,
  userId,
  uid2,
}: {
  creator?: string | null;
  userId?: string | null;
  uid2?: string | null;
}): boolean => !!creator && (creator === userId || creator === uid2);
