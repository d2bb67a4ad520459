import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { openFeedbackPage } from '@/core/feedback';
import { HelpIcon } from '@/ui/icons';
import { ErrorState, SettingGroup, SettingRow } from '@/ui/kit';
import type { CommunityAutoPostSettings } from '../api';
import { CommunityHeader } from '../components';
import { useCommunitySettings } from '../data';
import { useCommunityTracking } from '../home';
import { CommunityAiInfoModal } from '../notices';
import { CommunitySettingRow } from './CommunitySettingRow';

/**
 * The switches that allow the role and the NPCs to write automatic posts. Despite their labels
 * ("only the role", "only NPCs"), both switches can be on.
 */
const AUTHOR_SWITCHES = [
  {
    setting: 'autoRefreshBotPosts',
    label: '仅允许角色发帖',
    trackingTitle: 'auto_role_post_enabled',
  },
  {
    setting: 'autoRefreshNpcPosts',
    label: '仅允许 NPC 发帖',
    trackingTitle: 'auto_npc_post_enabled',
  },
] as const;

/** The settings for posts that the AI writes automatically, with an explanation of their costs. */
export function CommunitySettingsScreen() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { contact, settings, isLoadingError, reload, updateSettings } = useCommunitySettings();
  const tracking = useCommunityTracking('COMMUNITY_SETTINGS', contact);
  const [areCostsVisible, setAreCostsVisible] = useState(false);

  // Until the settings are loaded, the switch is off and must be disabled. Otherwise, pressing the
  // switch would turn on both kinds of automatic posts, which cost money, even if the user had
  // turned off one kind.
  const isAutomatic = AUTHOR_SWITCHES.some(({ setting }) => settings?.[setting]);

  /**
   * Saves the new position of a switch. Never rejects: if the request fails, the switch returns to
   * its old position and a toast appears.
   */
  async function saveSwitch(
    trackingTitle: string,
    isOn: boolean,
    changes: Partial<CommunityAutoPostSettings>,
  ): Promise<void> {
    sensorTrack.click(isOn ? 'turn_on_click' : 'turn_off_click', {
      ...tracking,
      content_info: { title: trackingTitle },
    });
    const signal = getSessionSignal();
    try {
      await updateSettings(changes);
    } catch (error) {
      if (!signal.aborted) showErrorToast(error, t('保存失败，请稍后重试'));
    }
  }

  const openFeedback = () => {
    sensorTrack.click('community_settings_click', {
      ...tracking,
      content_info: { content: 'feedback' },
    });
    void openFeedbackPage({ tag: 'community' });
  };

  return (
    <View className="flex-1 bg-background">
      <CommunityHeader plain transparent title={t('社群设置')} />
      <ScrollView
        className="flex-1"
        contentContainerClassName="gap-4 px-4 pt-3"
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      >
        {isLoadingError ? (
          <ErrorState onRetry={() => void reload()} />
        ) : (
          <SettingGroup>
            <CommunitySettingRow
              label={t('自动刷新动态')}
              value={isAutomatic}
              disabled={!settings}
              onChange={(isOn) =>
                void saveSwitch('auto_post_enabled', isOn, {
                  autoRefreshBotPosts: isOn,
                  autoRefreshNpcPosts: isOn,
                })
              }
            />
            {isAutomatic
              ? AUTHOR_SWITCHES.map(({ setting, label, trackingTitle }) => (
                  <CommunitySettingRow
                    key={setting}
                    isIndented
                    label={t(label)}
                    value={settings?.[setting] === true}
                    onChange={(isOn) => void saveSwitch(trackingTitle, isOn, { [setting]: isOn })}
                  />
                ))
              : null}
          </SettingGroup>
        )}
        <SettingGroup>
          <SettingRow title={t('检举与意见反馈')} onPress={openFeedback} />
        </SettingGroup>
        <Pressable
          role="button"
          className="min-h-11 flex-row items-center justify-center gap-1 self-center px-3"
          onPress={() => setAreCostsVisible(true)}
        >
          <HelpIcon size={16} />
          <Text className="text-[13px] leading-5 text-text/70">{t('AI 功能与消耗详情')}</Text>
        </Pressable>
      </ScrollView>
      <CommunityAiInfoModal visible={areCostsVisible} onClose={() => setAreCostsVisible(false)} />
    </View>
  );
}
