import { getLocalFilePrefix } from '@/core/media';
import type { GroupMember } from '@/model';
import type { PictureSource } from '@/platform/view-capture';
import { EMPTY_AVATAR, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';

/** Somebody in a group, as its picture shows them. */
export interface AvatarItem {
  id: string;
  /** As stored: an address, the name of a file, "empty-avatar", or a picture of the bundle. */
  avatar?: string | number;
}

export const appIcon = require('../../../../assets/images/icon.png') as number;
const emptyAvatar = require('../../../../assets/images/empty-avatar.png') as number;

/** The members in their order, and the user last. */
export const toAvatarItems = (
  members: readonly GroupMember[],
  ownAvatar: AvatarItem['avatar'],
): AvatarItem[] => [
  ...members.map(({ roleId, avatar }) => ({ id: roleId, avatar })),
  { id: GROUP_SELF_MEMBER_ID, avatar: ownAvatar },
];

export function toPicture({ avatar }: AvatarItem): PictureSource {
  if (avatar === EMPTY_AVATAR) return emptyAvatar;
  if (typeof avatar === 'string') return getLocalFilePrefix(avatar) ?? appIcon;
  return avatar ?? appIcon;
}
