import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { ActionButton } from '../../parts/ActionButton';
import { SectionCard } from '../../parts/SectionCard';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';

interface CaseCardProps {
  testCase: PromptEvaluationCase;
  isLocked: boolean;
  onEdit: () => void;
  onCopy: () => void;
  onRun: () => void;
  onRemove: () => void;
}

export function TestCaseCard({
  testCase,
  isLocked,
  onEdit,
  onCopy,
  onRun,
  onRemove,
}: CaseCardProps) {
  const { id, name, description, messages, settings } = testCase;
  const turnText = settings.isAsyncTurn ? '異步輪次' : '普通輪次';
  return (
    <View role="group" aria-label={name}>
      <SectionCard title={name} note={id}>
        {description ? <ThemedText type="comment">{description}</ThemedText> : null}
        <ThemedText type="comment" className="text-text/70">
          {`${messages.length} 則訊息 · 重複 ${settings.repeat} 次 ·${turnText}`}
        </ThemedText>
        <View className="flex-row flex-wrap gap-2">
          <View className="flex-row gap-2">
            <ActionButton label="編輯 JSON" disabled={isLocked} onPress={onEdit} />
            <ActionButton label="複製" disabled={isLocked} onPress={onCopy} />
          </View>
          <View className="flex-row gap-2">
            <ActionButton label="執行" variant="primary" disabled={isLocked} onPress={onRun} />
            <ActionButton label="刪除" variant="danger" disabled={isLocked} onPress={onRemove} />
          </View>
        </View>
      </SectionCard>
    </View>
  );
}
