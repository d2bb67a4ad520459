import { useTranslation } from 'react-i18next';
import { Linking } from 'react-native';
import { settings } from '@/platform/settings';
import { PINK_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { VOICE_UPLOAD_DURATION_SECONDS, VOICE_UPLOAD_MAX_SIZE_MB } from '../service/uploadLimits';

/**
 * Explains which recordings the user can upload. Links to a file converter if the app's settings
 * contain its URL.
 */
export function VoiceUploadHint() {
  const { t } = useTranslation();
  const { audioConverterUrl } = settings;
  const openConverter = () => {
    const url = new URL(audioConverterUrl);
    url.searchParams.set('ref', 'tascal');
    void Linking.openURL(url.href);
  };
  return (
    <ThemedText type="comment" className="text-text/70">
      {t('请上传一段')}
      <ThemedText type="comment" className={`font-medium ${PINK_TEXT_CLASS}`}>
        {t('{{min}}-{{max}}秒、小于{{size}}MB', {
          ...VOICE_UPLOAD_DURATION_SECONDS,
          size: VOICE_UPLOAD_MAX_SIZE_MB,
        })}
      </ThemedText>
      {audioConverterUrl ? (
        <>
          {t('的日常说话音频，请尽量确保音频的开始部分有声音。如格式错误可使用 ')}
          {'>> '}
          <ThemedText
            accessibilityRole="link"
            type="comment"
            className="text-text/70 underline"
            onPress={openConverter}
          >
            {t('格式转换工具')}
          </ThemedText>
        </>
      ) : (
        t('的日常说话音频，请尽量确保音频的开始部分有声音。')
      )}
    </ThemedText>
  );
}
