import { getLocalFilePrefix } from '@/core/media';
import type { GroupMember } from '@/model';
import type { ImageSource } from '@/platform/view-capture';
import { EMPTY_AVATAR, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';

/** A member of a group, or the user, as shown in the group's avatar. */
export interface GroupAvatarItem {
  id: string;
  /** A URL, a file name, "empty-avatar", or the number of a bundled image. */
  avatar?: string | number;
}

export const APP_ICON = require('../../../../assets/images/icon.png') as number;
const EMPTY_AVATAR_IMAGE = require('../../../../assets/images/empty-avatar.png') as number;

/** Returns the members in their order, followed by the user. */
export const toGroupAvatarItems = (
  members: readonly GroupMember[],
  userAvatar: GroupAvatarItem['avatar'],
): GroupAvatarItem[] => [
  ...members.map(({ roleId, avatar }) => ({ id: roleId, avatar })),
  { id: GROUP_SELF_MEMBER_ID, avatar: userAvatar },
];

export function toImageSource({ avatar }: GroupAvatarItem): ImageSource {
  if (avatar === EMPTY_AVATAR) return EMPTY_AVATAR_IMAGE;
  if (typeof avatar === 'string') return getLocalFilePrefix(avatar) ?? APP_ICON;
  return avatar ?? APP_ICON;
}
