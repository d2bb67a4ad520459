export const isCreatorRoleOwner = ({
  creatorUid,
  userUid,
}: {
  creatorUid?: string | null;
  userUid?: string | null;
}): boolean => !!creatorUid && creatorUid === userUid;

/** Whether the creator is the signed-in user, who may have a second id (`uid2`). */
export const showRoleEdit = ({
  creator,
  userId,
  uid2,
}: {
  creator?: string | null;
  userId?: string | null;
  uid2?: string | null;
}): boolean => !!creator && (creator === userId || creator === uid2);
