import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { openFeedbackEmail } from '@/core/feedback';
import { HelpIcon } from '@/ui/icons';
import { SettingGroup, SettingRow } from '@/ui/kit';
import type { CommunityServerSettings } from '../api';
import { CommunityHeader } from '../chrome';
import { useCommunitySettings } from '../data';
import { useCommunityTracking } from '../home';
import { CommunityAiInfoModal } from '../notices';
import { CommunitySettingRow } from './CommunitySettingRow';

/** Who may post by itself, and what that costs. */
export function CommunitySettingsScreen() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { contact, settings, updateSettings } = useCommunitySettings();
  const tracking = useCommunityTracking('COMMUNITY_SETTINGS', contact);
  const [showsCosts, setShowsCosts] = useState(false);

  const { autoRefreshBotPosts = false, autoRefreshNpcPosts = false } = settings ?? {};
  const isAutomatic = autoRefreshBotPosts || autoRefreshNpcPosts;

  const change = (title: string, names: (keyof CommunityServerSettings)[]) => (value: boolean) => {
    sensorTrack.click(value ? 'turn_on_click' : 'turn_off_click', {
      ...tracking,
      content_info: { title },
    });
    const changes = Object.fromEntries(names.map((name) => [name, value]));
    const signal = getSessionSignal();
    updateSettings(changes).catch((failure) => {
      // The switch has sprung back.
      if (!signal.aborted) tellOnce(failure, t('保存失败，请稍后重试'));
    });
  };

  const openFeedback = () => {
    sensorTrack.click('community_settings_click', {
      ...tracking,
      content_info: { content: 'feedback' },
    });
    void openFeedbackEmail({ tag: 'community' });
  };

  return (
    <View className="flex-1 bg-background">
      <CommunityHeader plain transparent title={t('社群设置')} />
      <ScrollView
        className="flex-1"
        contentContainerClassName="gap-4 px-4 pt-3"
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      >
        <SettingGroup>
          <CommunitySettingRow
            label={t('自动刷新动态')}
            value={isAutomatic}
            onChange={change('auto_post_enabled', ['autoRefreshBotPosts', 'autoRefreshNpcPosts'])}
          />
          {isAutomatic ? (
            <CommunitySettingRow
              indented
              label={t('仅允许角色发帖')}
              value={autoRefreshBotPosts}
              onChange={change('auto_role_post_enabled', ['autoRefreshBotPosts'])}
            />
          ) : null}
          {isAutomatic ? (
            <CommunitySettingRow
              indented
              label={t('仅允许 NPC 发帖')}
              value={autoRefreshNpcPosts}
              onChange={change('auto_npc_post_enabled', ['autoRefreshNpcPosts'])}
            />
          ) : null}
        </SettingGroup>
        <SettingGroup>
          <SettingRow title={t('检举与意见反馈')} onPress={openFeedback} />
        </SettingGroup>
        <Pressable
          role="button"
          className="min-h-11 flex-row items-center justify-center gap-1 self-center px-3"
          onPress={() => setShowsCosts(true)}
        >
          <HelpIcon size={16} />
          <Text className="text-[13px] leading-5 text-text/70">{t('AI 功能与消耗详情')}</Text>
        </Pressable>
      </ScrollView>
      <CommunityAiInfoModal visible={showsCosts} onClose={() => setShowsCosts(false)} />
    </View>
  );
}
