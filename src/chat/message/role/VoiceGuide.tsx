import { router } from 'expo-router';
import { useEffect } from 'react';
import { Pressable } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { ChatSystemHint, ChatSystemHintText } from '../frames/ChatSystemHint';

const VOICE_GUIDE_ANALYTICS_INFO = { id: 'voice_profile', title: '设置Ta的音色，体验语音消息功能' };

/**
 * A notice that suggests choosing a voice for the role. `id` is the contact id of the role. A link
 * in the notice opens the screen where the user can choose a voice.
 */
export function VoiceGuide({ id }: { id: string }) {
  const { t } = useTranslation();
  const textStyle = { lineHeight: scaleFontSizeInBrowsers(18) };
  // Report one view for each role.
  useEffect(() => {
    sensorTrack.view('chat_system_guide_view', { content_info: VOICE_GUIDE_ANALYTICS_INFO });
  }, [id]);

  const open = () => {
    sensorTrack.click('chat_system_guide_click', { content_info: VOICE_GUIDE_ANALYTICS_INFO });
    router.navigate({ pathname: '/chat/voice', params: { id } });
  };
  return (
    <Pressable accessibilityRole="button" className="pt-4 active:opacity-80" onPress={open}>
      <ChatSystemHint>
        <ChatSystemHintText type="sm" style={textStyle}>
          {/* These three texts form one sentence, whose order fits all languages of the app. */}
          {t('设置')}
          <ThemedText type="sm" className="font-medium text-primary" style={textStyle}>
            {t('Ta的音色')}
          </ThemedText>
          {t('，体验语音消息功能')}
        </ChatSystemHintText>
      </ChatSystemHint>
    </Pressable>
  );
}
