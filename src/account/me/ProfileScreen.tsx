import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { openFeedbackPage } from '@/core/feedback';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { TestEntry } from '@/devtools';
import { settings } from '@/platform/settings';
import { useCreatorProfile } from '@/roles/creators';
import { PageTopGradient, SettingGroup } from '@/ui/kit';
import { StatusModal } from '../profile/StatusModal';
import { LinkRow } from '../settings/LinkRow';
import { ProfileHeader } from './ProfileHeader';
import { RewardBanner } from './RewardBanner';

const PREFERENCES_SEEN_KEY = STORAGE_KEYS.CHAT_PREFERENCE_DOT_SEEN;

const hasNeverOpenedPreferences = (): boolean => SyncStorage.getItem(PREFERENCES_SEEN_KEY) === null;

/** Marks the chat preferences with a dot until the user opens them for the first time. */
function useChatPreferenceBadge() {
  const [isMarked, setIsMarked] = useState(hasNeverOpenedPreferences);
  useFocusEffect(useCallback(() => setIsMarked(hasNeverOpenedPreferences()), []));

  const markAsSeen = () => {
    if (isMarked) SyncStorage.trySetItem(PREFERENCES_SEEN_KEY, 'true');
    setIsMarked(false);
  };
  return { isMarked, markAsSeen };
}

/** The tab with the user's profile and settings. */
export function ProfileScreen() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const [isStatusOpen, setIsStatusOpen] = useState(false);
  const preferences = useChatPreferenceBadge();
  const { isCreator } = useCreatorProfile();
  // `checkIsLoggedIn` does not re-render this screen. This is no problem, because each sign-in and
  // sign-out mounts the screen again.
  const canSendFeedback = !!settings.feedbackUrl && checkIsLoggedIn();

  return (
    <View className="flex-1 bg-background">
      <View role="heading" aria-label={t('我')} className="h-px" />
      <PageTopGradient strength={0.26} />
      <ScrollView
        contentContainerClassName="items-center gap-3.5 px-4 pb-8"
        contentContainerStyle={{ paddingTop: top + 40 }}
      >
        <ProfileHeader onPressStatus={() => setIsStatusOpen(true)} />
        <SettingGroup>
          <LinkRow title={t('Pirra钱包')} analyticsName="my_wallet" to="/more/assets" />
        </SettingGroup>
        <SettingGroup>
          <LinkRow title={t('收藏')} analyticsName="collect_message" to="/more/favorites" />
          <LinkRow
            title={t('聊天偏好设置')}
            analyticsName="settings_chat_preference"
            badge={preferences.isMarked && <View className="h-2 w-2 rounded-full bg-danger" />}
            onPress={preferences.markAsSeen}
            to="/more/preference"
          />
        </SettingGroup>
        {isCreator ? (
          <SettingGroup>
            <LinkRow
              title={t('我的创作者主页')}
              analyticsName="creator_home"
              to="/more/creator-home"
            />
          </SettingGroup>
        ) : null}
        <SettingGroup>
          {canSendFeedback ? (
            <LinkRow
              title={t('功能许愿和反馈')}
              analyticsName="feedback"
              onPress={() => void openFeedbackPage()}
            />
          ) : null}
          <LinkRow title={t('更多')} analyticsName="settings" to="/setting" />
        </SettingGroup>
        <RewardBanner />
      </ScrollView>
      <StatusModal show={isStatusOpen} onClose={() => setIsStatusOpen(false)} />
      <TestEntry />
    </View>
  );
}
