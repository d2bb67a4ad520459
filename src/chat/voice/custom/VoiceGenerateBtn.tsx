import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { sensorTrack } from '@/core/analytics';
import { GenerateVoiceBackground, PlayPauseDisc, Star, WandShine } from '@/ui/icons';
import { Button, PINK_TEXT_COLORS, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useIsNarrowScreen } from '../useIsNarrowScreen';
import type { ClonedVoice } from './cloneVoice';
import { VoiceGenerateState } from './cloningState';
import { useCloningScreenAudioPlayer } from './useCloningScreenAudioPlayer';

interface VoiceGenerateBtnProps {
  state: VoiceGenerateState;
  clone?: ClonedVoice;
  onPress: () => void;
}

const PILL_CLASS = 'min-h-[72px] w-full overflow-hidden rounded-full';
const GLOW_STYLE = { borderRadius: 36, boxShadow: '0 12px 30px #F2548340' };
const FADE_IN_ANIMATION = FadeIn.duration(300);
const FADE_OUT_ANIMATION = FadeOut.duration(200);

/**
 * A button that starts cloning, shows the progress, and then plays a sample of the cloned voice.
 */
export function VoiceGenerateBtn({ state, clone, onPress }: VoiceGenerateBtnProps) {
  const { t } = useTranslation();
  const isNarrow = useIsNarrowScreen();
  if (state < VoiceGenerateState.Generating) {
    return (
      <GenerateButton isReady={state === VoiceGenerateState.GenerateReady} onPress={onPress} />
    );
  }
  return (
    <Animated.View entering={FADE_IN_ANIMATION} style={GLOW_STYLE}>
      <View className={`${PILL_CLASS} flex-row items-center justify-between pl-[22px] pr-[19px]`}>
        <GenerateVoiceBackground hidesWave={isNarrow} />
        <View>
          <Star />
        </View>
        {state === VoiceGenerateState.Generated && clone ? (
          <PlaySampleButton clone={clone} />
        ) : (
          <Animated.View exiting={FADE_OUT_ANIMATION} aria-live="polite">
            <ThemedText color="#ffffff" className="font-medium">
              {t('生成中...')}
            </ThemedText>
          </Animated.View>
        )}
      </View>
    </Animated.View>
  );
}

/** Stays enabled if a field is empty, because a press then shows which field is missing. */
function GenerateButton({ isReady, onPress }: { isReady: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const { primary, textMuted } = colors;
  const color = isReady ? PINK_TEXT_COLORS[colorScheme] : rgbToHex(textMuted);
  return (
    <Animated.View entering={FADE_IN_ANIMATION}>
      <Button
        accessibilityLabel={t('开始生成')}
        className={`${PILL_CLASS} gap-2 border`}
        style={{ borderColor: rgbToHex(isReady ? primary : textMuted) }}
        onPress={onPress}
      >
        <WandShine size={22} color={color} />
        <ThemedText type="lg" color={color} className="font-medium">
          {t('开始生成')}
        </ThemedText>
      </Button>
    </Animated.View>
  );
}

function PlaySampleButton({ clone: { voiceId, previewUrl } }: { clone: ClonedVoice }) {
  const { t } = useTranslation();
  const { isPlaying, toggle } = useCloningScreenAudioPlayer(previewUrl);
  const togglePlayback = () => {
    sensorTrack.click('voice_preview_click', { content_info: { id: voiceId } });
    toggle({ fromStart: true });
  };
  const label = t(isPlaying ? '试听中...' : '点击试听');
  return (
    <Animated.View entering={FADE_IN_ANIMATION}>
      <Button accessibilityLabel={label} className="min-h-11 gap-3" onPress={togglePlayback}>
        <ThemedText color="#ffffff" className="font-medium">
          {label}
        </ThemedText>
        <PlayPauseDisc isPlaying={isPlaying} />
      </Button>
    </Animated.View>
  );
}
