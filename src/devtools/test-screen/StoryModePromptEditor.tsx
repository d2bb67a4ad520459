import { useState } from 'react';
import { View } from 'react-native';
import {
  getDefaultImmersiveRoleplaySystemPromptTemplate,
  getImmersiveRoleplaySystemPromptOverride,
  setImmersiveRoleplaySystemPromptOverride,
} from '@/ai';
import {
  immersiveRoleplayEntryVisibleAtom,
  setImmersiveRoleplayEntryVisible,
  useAtomValue,
} from '@/core/state';
import { toast } from '@/platform/toast';
import { SettingRow, ThemedText } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { InputWithoutAutocorrect } from '../parts/InputWithoutAutocorrect';
import { CollapsibleTestSection } from '../parts/CollapsibleTestSection';

const DEFAULT_PROMPT = getDefaultImmersiveRoleplaySystemPromptTemplate();

/**
 * Edits the system prompt for immersive mode, in which roles reply with parts of a story. Also
 * shows or hides the switch for this mode in the reply settings.
 */
export function StoryModePromptEditor({ onStored }: { onStored: () => void }) {
  const isVisible = useAtomValue(immersiveRoleplayEntryVisibleAtom);
  const [saved, setSaved] = useState(
    () => getImmersiveRoleplaySystemPromptOverride() || DEFAULT_PROMPT,
  );
  const [text, setText] = useState(saved);
  const isOverride = saved !== DEFAULT_PROMPT;

  const save = (newText: string) => {
    const next = newText || DEFAULT_PROMPT;
    setImmersiveRoleplaySystemPromptOverride(next === DEFAULT_PROMPT ? '' : next);
    setSaved(next);
    setText(next);
    onStored();
    toast(next === DEFAULT_PROMPT ? '已恢復程式碼預設 Prompt' : 'System Prompt 覆蓋已保存');
  };

  return (
    <CollapsibleTestSection
      title="沉浸模式 System Prompt"
      summary={`${isVisible ? '回覆設定已顯示入口' : '回覆設定已隱藏入口'} · ${isOverride ? '已覆蓋 · 下次聊天請求生效' : '使用程式碼預設 Prompt'}`}
    >
      <View className="-mx-4">
        <SettingRow
          title="回覆設定入口"
          note="開啟後，聊天回覆設定會顯示沉浸劇情模式開關"
          isOn={isVisible}
          onToggle={(isOn) => {
            setImmersiveRoleplayEntryVisible(isOn);
            onStored();
          }}
        />
      </View>
      <ThemedText type="comment" className="text-text/70">
        {
          '下方是目前使用的完整範本。{{roleName}}、{{roleData}} 和 {{userData}} 會換成角色名稱、角色資料和使用者資料。保存後只覆蓋這台裝置上的 Prompt。'
        }
      </ThemedText>
      <InputWithoutAutocorrect
        multiline
        className="h-[240px]"
        aria-label="System Prompt"
        placeholder="留空使用程式碼內的預設 System Prompt"
        value={text}
        onChangeText={setText}
      />
      {text === saved ? null : <ThemedText type="comment">有尚未保存的修改</ThemedText>}
      <View className="flex-row flex-wrap gap-2">
        <ActionButton label="保存 System Prompt" variant="primary" onPress={() => save(text)} />
        <ActionButton label="清除覆蓋" variant="warning" onPress={() => save('')} />
      </View>
    </CollapsibleTestSection>
  );
}
