import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { resolveCreatorHomeBadgeLabel } from '@/roles/contacts';
import { CreatorRolePendingIcon, CreatorRolePlayIcon, CreatorRoleRejectedIcon } from '@/ui/icons';
import type { CreatorHomeRole } from '../data/homeRoles';

const BADGE_ICONS = {
  审核中: CreatorRolePendingIcon,
  未通过: CreatorRoleRejectedIcon,
  已隐藏: CreatorRoleRejectedIcon,
  创作者编辑中: CreatorRolePendingIcon,
};

interface RoleBadgeProps {
  role: CreatorHomeRole;
  /** Only the role's creator may see the review status. */
  showReviewStatus: boolean;
}

/**
 * Shows either the status of a role, such as "rejected" or "hidden", or the number of its chat
 * rounds. Only the role's creator sees the status, and only if the role is hidden or not approved.
 */
export function RoleBadge({ role, showReviewStatus }: RoleBadgeProps) {
  const { t } = useTranslation();
  const label = showReviewStatus ? resolveCreatorHomeBadgeLabel(role) : undefined;
  const text = label ? t(label) : role.chatRoundCount?.toString();
  if (!text) return null;
  const BadgeIcon = label ? BADGE_ICONS[label] : CreatorRolePlayIcon;
  return (
    <View className="absolute bottom-2 left-2 min-h-6 max-w-[90%] flex-row items-center gap-1 rounded-full bg-black/60 px-2">
      <BadgeIcon />
      <Text numberOfLines={1} className="shrink text-[12px] leading-4 text-white">
        {text}
      </Text>
    </View>
  );
}
