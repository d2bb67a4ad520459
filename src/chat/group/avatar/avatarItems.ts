import { resolveImageUri } from '@/core/media';
import type { GroupMember } from '@/model';
import type { ImageSource } from '@/platform/view-capture';
import { EMPTY_AVATAR, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';

/** One of the small images in a group's avatar: the avatar of a member or of the user. */
export interface GroupAvatarItem {
  id: string;
  /**
   * A URL, a file name or the number of a bundled image. `EMPTY_AVATAR` stands for a placeholder.
   */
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
  if (typeof avatar === 'string') return resolveImageUri(avatar) ?? APP_ICON;
  return avatar ?? APP_ICON;
}
