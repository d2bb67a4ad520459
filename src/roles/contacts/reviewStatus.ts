import type { Contact, RoleReviewStatus } from '@/model';

type ReviewLabel = '审核中' | '未通过';

/** The labels "in review" and "not approved", as translation keys. Approved roles have no label. */
const REVIEW_LABELS: Record<RoleReviewStatus, ReviewLabel | undefined> = {
  ACTIVE: undefined,
  INITIAL_REVIEW_PENDING: '审核中',
  INITIAL_REVIEW_REJECTED: '未通过',
  UPDATE_REVIEW_PENDING: '审核中',
  UPDATE_REVIEW_REJECTED: '未通过',
};

type RoleReviewFields = Partial<
  Pick<Contact, 'status' | 'viewerStatus' | 'roleType' | 'canChat' | 'canEdit'>
> & { reviewStatus?: string | null };

const isReviewStatus = (status?: string | null): status is RoleReviewStatus =>
  !!status && Object.hasOwn(REVIEW_LABELS, status);

/** Returns the review status of a role. Older records contain it in `status`. */
export function toReviewStatus(
  reviewStatus?: string | null,
  status?: string | null,
): RoleReviewStatus | undefined {
  const reportedStatus = reviewStatus || status;
  return isReviewStatus(reportedStatus) ? reportedStatus : undefined;
}

const getReviewStatus = (role?: RoleReviewFields | null) =>
  toReviewStatus(role?.reviewStatus, role?.status);

export function toReviewLabel(
  status?: string | null,
  viewerStatus?: string | null,
): ReviewLabel | '创作者编辑中' | undefined {
  const label = isReviewStatus(status) ? REVIEW_LABELS[status] : undefined;
  return label ?? (viewerStatus === 'IMPROVING' ? '创作者编辑中' : undefined);
}

/**
 * Returns the label that shows a role's review status in the list of chats, such as "in review".
 * The label "The creator is editing" is only for other users, not for the creator.
 */
export const toContactListReviewLabel = ({
  reviewStatus,
  status,
  viewerStatus,
  roleType,
}: RoleReviewFields) =>
  toReviewLabel(reviewStatus ?? status, roleType === 'CREATOR' ? undefined : viewerStatus);

export function resolveCreatorHomeBadgeLabel(bot: RoleReviewFields & { isPublic?: boolean }) {
  if (bot.isPublic === false && !isFirstReviewBlocked(bot)) return '已隐藏';
  return toReviewLabel(getReviewStatus(bot), bot.viewerStatus);
}

/**
 * Returns the message to show if the role has just passed its review, as a translation key. Returns
 * undefined for all other changes.
 */
export const reviewChangeToastKey = (
  before?: string | null,
  after?: string | null,
): '角色审核已通过' | undefined =>
  isReviewStatus(before) && before !== 'ACTIVE' && after === 'ACTIVE'
    ? '角色审核已通过'
    : undefined;

/** Whether the role was never approved: its first review is still pending, or was refused. */
export function isFirstReviewBlocked(role?: RoleReviewFields | null): boolean {
  const status = getReviewStatus(role);
  return status === 'INITIAL_REVIEW_PENDING' || status === 'INITIAL_REVIEW_REJECTED';
}

/**
 * Whether the server forbids chats with the role: either by `canChat` or, if this field is missing,
 * because the role's first review was rejected.
 */
export const isChatBlocked = (role?: RoleReviewFields | null): boolean =>
  typeof role?.canChat === 'boolean'
    ? !role.canChat
    : getReviewStatus(role) === 'INITIAL_REVIEW_REJECTED';

export function isRoleEditBlocked(role?: RoleReviewFields | null): boolean {
  if (typeof role?.canEdit === 'boolean') return !role.canEdit;
  const status = getReviewStatus(role);
  return status === 'INITIAL_REVIEW_PENDING' || status === 'UPDATE_REVIEW_PENDING';
}
