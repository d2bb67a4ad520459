import type { PrimitiveAtom } from 'jotai';
import { useTranslation } from 'react-i18next';
import { Path } from 'react-native-svg';
import { sensorTrack } from '@/core/analytics';
import { ChatBarAddIcon, ChatBarSmileIcon, ChatBarTextIcon, ChatBarVoiceIcon } from '@/ui/icons';
import { Icon } from '@/ui/icons/Icon';
import { DANGER_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useValueFromDraft } from '../field/useValueFromDraft';
import { MAX_MESSAGE_TEXT_LENGTH } from '../field/useSendText';
import { VoiceWarningBox } from '../voice';
import { ComposerButton, type ComposerButtonProps } from './ComposerButton';
import { AiModelButton } from './AiModelButton';
import type { ComposerState } from './useComposer';
import { useIsKeyboardOpen } from './useIsKeyboardOpen';

interface ControlProps extends Pick<ComposerButtonProps, 'size' | 'color' | 'className'> {
  bar: ComposerState;
}

/** Switches between the text field and voice messages. */
export function InputModeButton({ bar: { inputMode, panels }, ...button }: ControlProps) {
  const { t } = useTranslation();
  const switchMode = () => {
    if (inputMode.isVoice) {
      inputMode.showTextField({ shouldFocus: true });
    } else {
      inputMode.showVoiceButton();
      panels.close();
    }
  };
  return (
    <ComposerButton
      label={inputMode.isVoice ? t('切换到文字输入') : t('语音输入')}
      icon={inputMode.isVoice ? ChatBarTextIcon : ChatBarVoiceIcon}
      onPress={switchMode}
      {...button}
    />
  );
}

export function StickersButton({ bar: { panels }, ...button }: ControlProps) {
  const { t } = useTranslation();
  return (
    <ComposerButton
      label={t('表情')}
      icon={ChatBarSmileIcon}
      isOpen={panels.openPanel === 'sticker'}
      onPress={panels.toggleStickers}
      {...button}
    />
  );
}

export function ActionMenuButton({ bar: { panels }, ...button }: ControlProps) {
  const { t } = useTranslation();
  return (
    <ComposerButton
      label={t('更多功能')}
      icon={ChatBarAddIcon}
      isOpen={panels.openPanel === 'action'}
      onPress={panels.toggleActions}
      {...button}
    />
  );
}

function ParenthesesIcon() {
  const { colors } = useTheme();
  return (
    <Icon width={20} view={[20, 20]}>
      <Path
        d="M7 4.6C4.9 7.6 4.9 12.4 7 15.4M13 4.6c2.1 3 2.1 7.8 0 10.8"
        stroke={rgbToHex(colors.textMuted)}
        strokeWidth={1.6}
        strokeLinecap="round"
      />
    </Icon>
  );
}

/** Inserts a pair of parentheses. Users describe actions in parentheses, such as "(smiles)". */
export function InsertParenthesesButton({ bar: { insertParentheses } }: { bar: ComposerState }) {
  const { t } = useTranslation();
  const pressButton = () => {
    sensorTrack.click('add_emote_click');
    insertParentheses();
  };
  return (
    <ComposerButton
      label={t('括号')}
      icon={ParenthesesIcon}
      className="w-10"
      onPress={pressButton}
    />
  );
}

const getLengthIfTooLong = ({ length }: string) =>
  length > MAX_MESSAGE_TEXT_LENGTH ? length : null;

/** Shows the number of characters if the draft is too long to send. */
export function MessageTooLongHint({ draftAtom }: { draftAtom: PrimitiveAtom<string> }) {
  const length = useValueFromDraft(draftAtom, getLengthIfTooLong);
  if (length === null) return null;
  return (
    <ThemedText type="sm" className={`px-4 pt-1 ${DANGER_TEXT_CLASS}`} aria-live="polite">
      {`${length}/${MAX_MESSAGE_TEXT_LENGTH}`}
    </ThemedText>
  );
}

/** Shows the current AI model above the composer, or a hint while the user records a message. */
export function AiModelButtonOrRecordingHint({ bar }: { bar: ComposerState }) {
  const isKeyboardOpen = useIsKeyboardOpen();
  if (bar.inputMode.isVoice) return <VoiceWarningBox warningInfo={bar.recordingHint} />;
  return isKeyboardOpen || bar.panels.visiblePanel ? null : <AiModelButton />;
}
