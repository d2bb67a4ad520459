import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import {
  Button,
  FormScrollView,
  GradientButton,
  Navbar,
  RoleNotFound,
  SettingGroup,
  SettingRow,
} from '@/ui/kit';
import { NumberField } from './NumberField';
import { LongTextRow } from './LongTextRow';
import { useMemorySettingsForm, type MemorySettingsFormState } from './useMemorySettingsForm';

const MAX_MESSAGES_PER_AI_PROMPT = 100;
const PAGE_STYLE = { gap: 20, paddingHorizontal: 16, paddingBottom: 32, paddingTop: 8 };

/**
 * The screen for a role's memory settings. They control how many messages each prompt contains, and
 * how older messages are summarized.
 */
export function MemoryEnhance() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  return (
    <View className="flex-1 bg-background">
      {contact ? <MemorySettings key={id} contact={contact} /> : <RoleNotFound />}
    </View>
  );
}

function MemorySettings({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const enhance = useMemorySettingsForm(contact);
  return (
    <>
      <Navbar transparent title={t('记忆增强设置')} />
      <FormScrollView contentContainerStyle={PAGE_STYLE}>
        <MessagesPerPromptSetting {...enhance} />
        <ChatSummarySettings {...enhance} />
      </FormScrollView>
      <View className="px-4 pt-2" style={{ paddingBottom: Math.max(bottom, 26) }}>
        <GradientButton
          text={t('保存')}
          disabled={!enhance.canSave}
          isBusy={enhance.isSaving}
          onPress={() => void enhance.save()}
        />
      </View>
    </>
  );
}

function MessagesPerPromptSetting({ form, change }: MemorySettingsFormState) {
  const { t } = useTranslation();
  const changeCount = (count: number) => {
    if (!Number.isFinite(count) || count < 1) {
      toast.error(t('请输入有效的数字（1-100）'));
      return;
    }
    if (count > MAX_MESSAGES_PER_AI_PROMPT) toast.error(t('对话记忆条数最大为100'));
    change({ memoryCount: Math.min(count, MAX_MESSAGES_PER_AI_PROMPT) });
  };
  return (
    <SettingGroup title={t('上下文记忆')}>
      <SettingRow
        title={t('历史消息数量')}
        note={t(
          '设置每次对话附带的消息条数，建议设置在5-20轮。上下文太长，AI反应会变慢，也可能get不到重点哦。',
        )}
        right={
          <NumberField label={t('历史消息数量')} value={form.memoryCount} onChange={changeCount} />
        }
      />
    </SettingGroup>
  );
}

function ChatSummarySettings({
  form,
  change,
  isSaving,
  isSummarizing,
  generateSummary,
}: MemorySettingsFormState) {
  const { t } = useTranslation();
  const changeInterval = (interval: number) => {
    if (Number.isFinite(interval)) change({ interval });
  };
  return (
    <SettingGroup title={t('历史消息管理')}>
      <SettingRow
        title={t('自动总结历史对话')}
        note={t('每聊n条消息，自动帮你总结聊天要点，形成长期记忆，避免角色失忆。')}
        isOn={form.enabled}
        onToggle={(enabled) => change({ enabled })}
      />
      {form.enabled ? (
        <SettingRow
          title={t('每n条消息总结一次')}
          right={
            <NumberField
              label={t('每n条消息总结一次')}
              value={form.interval}
              onChange={changeInterval}
            />
          }
        />
      ) : null}
      <LongTextRow
        title={t('总结提示词')}
        note={t('自定义AI总结聊天记录时使用的提示词')}
        placeholder={t('请输入总结提示词')}
        editId="summaryPrompt"
        value={form.prompt}
        onChange={(prompt) => change({ prompt })}
      />
      <LongTextRow
        title={t('历史聊天内容总结')}
        note={t('这里归纳了你和角色的历史聊天要点，你可以手动编辑完善')}
        placeholder={t('暂无总结内容')}
        editId="summary"
        value={form.summary}
        onChange={(summary) => change({ summary })}
        action={
          <Button
            variant="secondary"
            text={t(isSummarizing ? '总结中...' : '重新总结')}
            disabled={isSummarizing || isSaving}
            className="shrink"
            textClassName="text-center"
            onPress={generateSummary}
          />
        }
      />
    </SettingGroup>
  );
}
