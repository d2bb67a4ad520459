import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { formatStatus, useProfile } from '@/core/profile';
import { Button } from '@/ui/kit';
import { EditableAvatar } from '../profile/EditableAvatar';

const openProfileEditor = () => router.navigate('/more/edit');

/** The user's avatar, name and status. Pressing the avatar or the name opens the profile editor. */
export function ProfileHeader({ onPressStatus }: { onPressStatus: () => void }) {
  const { t } = useTranslation();
  const { profile, isLoaded } = useProfile();
  const status = formatStatus(profile.status, t);

  return (
    <View className="w-full items-center">
      <EditableAvatar label={t('编辑')} onPress={openProfileEditor} />
      <Button
        accessibilityLabel={profile.name || t('点击设置昵称')}
        // Do not show "Set a nickname" while the profile is loading.
        text={profile.name || (isLoaded ? t('点击设置昵称') : undefined)}
        className="mt-2 min-h-11 rounded-full px-4"
        textClassName="text-center text-[22px] font-bold leading-7 text-text"
        onPress={openProfileEditor}
      />
      <Button
        accessibilityLabel={[t('状态'), status].filter(Boolean).join(': ')}
        className="-mt-1 min-h-11 rounded-full px-4"
        onPress={onPressStatus}
      >
        {status ? (
          <Text className="text-center text-[14px] leading-5 text-text/70">{status}</Text>
        ) : (
          <Text className="rounded-full border border-text/20 px-3 py-1 text-[13px] text-text/75">
            {`+ ${t('状态')}`}
          </Text>
        )}
      </Button>
    </View>
  );
}
