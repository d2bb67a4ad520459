import { useEffect, useRef, useState } from 'react';
import { TextInput, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, useLengthLimit } from '@/ui/kit';
import { useWhenWritten } from '@/ui/kit/useWhenWritten';
import { ClearIcon, MagnifierIcon } from '../rows/searchIcons';
import { useSearchColors } from '../rows/useSearchColors';

const MOST_CHARACTERS = 2000;

interface SearchFieldProps {
  onSubmit: (text: string) => void;
  /** Called when the user presses the clear button, but not when they delete the text. */
  onClear: () => void;
}

/** The search field. Has the focus when the screen opens. */
export function SearchField({ onSubmit, onClear }: SearchFieldProps) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const { background, muted, hint, primary } = useSearchColors();
  const submit = useWhenWritten(() => onSubmit(text));
  const field = useRef<TextInput>(null);
  const limited = useLengthLimit({
    value: text,
    maxLength: MOST_CHARACTERS,
    onChangeText: setText,
  });

  // On phones, `autoFocus` has no effect while the screen slides in.
  useEffect(() => {
    const frame = requestAnimationFrame(() => field.current?.focus());
    return () => cancelAnimationFrame(frame);
  }, []);

  const clear = () => {
    setText('');
    onClear();
    requestAnimationFrame(() => field.current?.focus());
  };

  return (
    <View
      className="mx-4 h-10 flex-row items-center gap-2 rounded-full pl-3"
      style={{ backgroundColor: background }}
    >
      <MagnifierIcon color={muted} />
      <TextInput
        ref={field}
        autoFocus
        {...limited}
        onSubmitEditing={submit}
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
