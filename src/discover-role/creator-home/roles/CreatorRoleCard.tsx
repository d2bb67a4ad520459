import { router } from 'expo-router';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { resolveImageUri } from '@/core/media';
import { resolveBackgrounds } from '@/roles/contacts';
import { Button, Picture } from '@/ui/kit';
import type { CreatorHomeRole } from '../data/homeRoles';
import { RoleBadge } from './RoleBadge';

const defaultImage = require('../../../../assets/images/icon.png') as number;

/** Crops images around a point above their centre, because faces are usually in the upper half. */
const FACE_CROP_POSITION = { top: '30%', left: '50%' } as const;

interface CreatorRoleCardProps {
  role: CreatorHomeRole;
  creatorId: string;
  creatorName?: string;
  showReviewStatus?: boolean;
}

function openRole({ role, creatorId, creatorName }: CreatorRoleCardProps): void {
  const { serverId, templateId } = role;
  const botId = serverId || templateId;
  if (!botId) return;
  sensorTrack.click('content_click', {
    content_info: { id: templateId || botId, type: 'TEMPLATE' },
    page_info: { id: creatorId, title: creatorName, type: 'CREATOR' },
    event_info: { current_page_name: 'CREATOR_DETAIL' },
  });
  router.push({
    pathname: '/discover-role/creator-detail',
    params: {
      botId,
      templateId: templateId || undefined,
      from: 'creator-home',
      creatorId: creatorId || undefined,
    },
  });
}

/** A role on its creator's page. A press opens the role's page. */
export const CreatorRoleCard = memo(function CreatorRoleCard(props: CreatorRoleCardProps) {
  const { role, creatorName, showReviewStatus = false } = props;
  const { t } = useTranslation();
  const [coverImage] = resolveBackgrounds({ backgrounds: role.backgrounds, avatar: role.avatar });
  const facts = [role.age && `${role.age}${t('岁')}`, role.identity].filter(Boolean).join(' · ');
  const introduction = role.intro?.trim();
  const creator = role.creatorName?.trim() || creatorName?.trim();

  return (
    <Button
      accessibilityLabel={role.name}
      className="min-w-0 flex-1 flex-col items-stretch justify-start gap-0 rounded-[20px]"
      onPress={() => openRole(props)}
    >
      <View className="aspect-[3/4] w-full overflow-hidden rounded-[20px]">
        <Picture
          showsErrorText
          source={coverImage ? resolveImageUri(coverImage) : defaultImage}
          accessibilityLabel=""
          contentPosition={FACE_CROP_POSITION}
          transition={200}
          style={{ width: '100%', height: '100%' }}
        />
        <RoleBadge role={role} showReviewStatus={showReviewStatus} />
      </View>
      <View className="px-1 pt-2">
        {role.name ? (
          <Text numberOfLines={1} className="text-[16px] font-semibold leading-6 text-text">
            {role.name}
          </Text>
        ) : null}
        {[facts, introduction].filter(Boolean).map((line, index) => (
          <Text key={index} numberOfLines={1} className="text-[13px] leading-[18px] text-text/75">
            {line}
          </Text>
        ))}
        {creator ? (
          <Text numberOfLines={1} className="text-[12px] leading-[18px] text-text/70">
            {`@: ${creator}`}
          </Text>
        ) : null}
      </View>
    </Button>
  );
});
