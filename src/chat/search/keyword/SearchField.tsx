import { useEffect, useRef, useState, type RefObject } from 'react';
import { View, type TextInput } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, LimitedTextInput } from '@/ui/kit';
import { ClearIcon, MagnifierIcon } from '../rows/searchIcons';
import { useSearchScreenColors } from '../rows/useSearchScreenColors';

const MAX_QUERY_LENGTH = 2000;

interface SearchFieldProps {
  onSubmit: (text: string) => void;
  /**
   * Called when the user presses the clear button. Not called when the user deletes the text with
   * the keyboard.
   */
  onClear: () => void;
}

/**
 * Sets the focus in the next animation frame. Returns the id of the frame, for
 * `cancelAnimationFrame`.
 */
const focusInNextFrame = (field: RefObject<TextInput | null>): number =>
  requestAnimationFrame(() => field.current?.focus());

/** The text field for the query. Gets the focus when the screen opens. */
export function SearchField({ onSubmit, onClear }: SearchFieldProps) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const { background, muted, hint, primary } = useSearchScreenColors();
  const field = useRef<TextInput>(null);

  // `autoFocus` works in browsers, but fails on phones while the transition to the screen begins.
  // So set the focus again in the next frame.
  useEffect(() => {
    const frame = focusInNextFrame(field);
    return () => cancelAnimationFrame(frame);
  }, []);

  const clear = () => {
    setText('');
    onClear();
    focusInNextFrame(field);
  };

  return (
    <View
      className="mx-4 h-10 flex-row items-center gap-2 rounded-full pl-3"
      style={{ backgroundColor: background }}
    >
      <MagnifierIcon color={muted} />
      <LimitedTextInput
        ref={field}
        autoFocus
        value={text}
        maxLength={MAX_QUERY_LENGTH}
        onChangeText={setText}
        onSubmitEditing={() => onSubmit(text)}
        returnKeyType="search"
        placeholder={t('搜寻本地聊天记录')}
        placeholderTextColor={hint}
        accessibilityLabel={t('搜寻本地聊天记录')}
        selectionColor={primary}
        className="h-full min-w-0 flex-1 text-[15px] text-text web:outline-none"
        style={{ paddingVertical: 0 }}
      />
      {text ? (
        <Button accessibilityLabel={t('清空')} className="h-11 w-11" onPress={clear}>
          <ClearIcon color={muted} />
        </Button>
      ) : (
        <View className="w-3" />
      )}
    </View>
  );
}
