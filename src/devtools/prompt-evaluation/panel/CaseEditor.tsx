import { useState } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isWeb } from '@/platform/device';
import {
  Button,
  DANGER_TEXT_CLASS,
  MAX_APP_WIDTH,
  OverlayModal,
  PINK_TEXT_CLASS,
  ThemedText,
  useKeyboardPadding,
} from '@/ui/kit';
import { InputWithoutAutocorrect } from '../../parts/InputWithoutAutocorrect';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';

const TITLE = '編輯測試集 JSON';

interface CaseEditorProps {
  testCase: PromptEvaluationCase;
  /** Returns an error text if the case was not saved, for example because the JSON is invalid. */
  onSave: (json: string) => string | undefined;
  onClose: () => void;
}

/** A modal in which the user edits a test case as JSON. */
export function CaseEditor({ testCase, onSave, onClose }: CaseEditorProps) {
  const [json, setJson] = useState(() => JSON.stringify(testCase, null, 2));
  const [errorText, setErrorText] = useState('');
  const insets = useSafeAreaInsets();
  const keyboardPadding = useKeyboardPadding(insets.bottom);

  const changeJson = (text: string) => {
    setJson(text);
    setErrorText('');
  };
  const save = () => {
    const saveErrorText = onSave(json);
    if (saveErrorText === undefined) onClose();
    else setErrorText(saveErrorText);
  };

  return (
    <OverlayModal animationType="slide" aria-label={TITLE} onRequestClose={onClose}>
      <Animated.View style={[{ flex: 1 }, keyboardPadding]} className="bg-surface">
        <View
          className="w-full flex-1 gap-3 self-center px-4"
          style={{
            maxWidth: MAX_APP_WIDTH,
            paddingTop: insets.top + 8,
            paddingBottom: insets.bottom + 16,
          }}
        >
          <View className="flex-row items-center justify-between">
            <Button text="取消" className="min-h-11 min-w-11" onPress={onClose} />
            <ThemedText role="heading" className="font-semibold">
              {TITLE}
            </ThemedText>
            <Button
              text="儲存"
              className="min-h-11 min-w-11"
              textClassName={PINK_TEXT_CLASS}
              onPress={save}
            />
          </View>
          <ThemedText type="comment" className="text-text/70">
            可編輯 contact、profile、messages、moments、stickers 與 settings。repeat 限制 1～5，
            messages 至少需要一筆 user 訊息。
          </ThemedText>
          <InputWithoutAutocorrect
            multiline
            aria-label="JSON"
            className="flex-1 text-[13px] leading-5"
            style={{ fontFamily: isWeb ? 'monospace' : 'SpaceMono' }}
            value={json}
            onChangeText={changeJson}
          />
          {errorText ? (
            <ThemedText type="comment" role="alert" className={DANGER_TEXT_CLASS}>
              {errorText}
            </ThemedText>
          ) : null}
        </View>
      </Animated.View>
    </OverlayModal>
  );
}
