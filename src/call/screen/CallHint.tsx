import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { AiDialogueState } from '../session';
import { AudioWaveform } from './AudioWaveform';

interface CallHintProps {
  aiState?: AiDialogueState;
  isBroken: boolean;
  canInterrupt: boolean;
  onInterrupt: () => void;
}

const TEXT = 'text-[14px] leading-6 text-white/70';

/** What the role is doing. While it thinks or speaks, a touch has it stop. */
export function CallHint({ aiState, isBroken, canInterrupt, onInterrupt }: CallHintProps) {
  const { t } = useTranslation();
  const isTouched = useRef(false);
  if (isBroken) return <Text className={TEXT}>{t('正在重新连接...')}</Text>;
  if (aiState === AiDialogueState.Listening) {
    return (
      <View className="flex-row items-center gap-2.5">
        <AudioWaveform />
        <Text className={TEXT}>{t('正在听')}</Text>
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      disabled={!canInterrupt}
      hitSlop={16}
      onPressIn={() => {
        isTouched.current = true;
        onInterrupt();
      }}
      // A screen reader presses without a touch.
      onPress={() => {
        if (!isTouched.current) onInterrupt();
        isTouched.current = false;
      }}
    >
      <Text className={TEXT}>
        {t(aiState === AiDialogueState.Thinking ? '回复中' : '说话或点击打断')}
      </Text>
    </Pressable>
  );
}
