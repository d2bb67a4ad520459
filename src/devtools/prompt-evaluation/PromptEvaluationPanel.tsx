import { useState } from 'react';
import { View } from 'react-native';
import { apiClient } from '@/core/api';
import { DANGER_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { Notice } from '../parts/Notice';
import { createPromptEvaluationCase } from './cases/createPromptEvaluationCase';
import type { PromptEvaluationCase } from './cases/PromptEvaluationCase';
import { useIsPromptEvaluationRunning } from './evaluationRun';
import { CaseCard } from './panel/CaseCard';
import { CaseEditor } from './panel/CaseEditor';
import { exportCases, importCases } from './panel/caseFiles';
import { EvaluationStatus } from './panel/EvaluationStatus';
import { usePromptEvaluationCases } from './panel/usePromptEvaluationCases';
import { startEvaluation } from './startEvaluation';

/**
 * Sends fixed chat situations to an AI model, with the app's real prompt, and creates a report of
 * the responses.
 */
export function PromptEvaluationPanel() {
  const { cases, replaceAllOrThrow, saveEditedOrThrow, copy, remove } = usePromptEvaluationCases();
  const [opened, setOpened] = useState<PromptEvaluationCase>();
  const isRunning = useIsPromptEvaluationRunning();
  const environment = apiClient.getEnv();

  return (
    <View className="gap-3">
      <Notice
        tone="warning"
        text="報告會包含完整 Prompt、聊天記錄與模型輸出。請只使用合成測試資料，不要填入 Token 或真實隱私資料。"
      />
      <View className="flex-row flex-wrap gap-2">
        <ActionButton
          label="新增測試集"
          disabled={isRunning}
          onPress={() => setOpened(createPromptEvaluationCase())}
        />
        <ActionButton
          label="匯入 JSON"
          disabled={isRunning}
          onPress={() => void importCases(replaceAllOrThrow)}
        />
        <ActionButton
          label="匯出 JSON"
          disabled={isRunning}
          onPress={() => void exportCases(cases)}
        />
        <ActionButton
          label={isRunning ? '執行中…' : '執行全部'}
          variant="primary"
          disabled={isRunning || cases.length === 0}
          onPress={() => void startEvaluation(cases, environment, { isBatch: true })}
        />
      </View>
      <View className="flex-row justify-between">
        <ThemedText type="moment">API ENV</ThemedText>
        <ThemedText
          type="moment"
          className={
            environment === 'prod' ? DANGER_TEXT_CLASS : 'text-[#1F7A35] dark:text-success'
          }
        >
          {environment}
        </ThemedText>
      </View>
      <EvaluationStatus />
      {cases.map((testCase) => (
        <CaseCard
          key={testCase.id}
          testCase={testCase}
          isLocked={isRunning}
          onEdit={() => setOpened(testCase)}
          onCopy={() => void copy(testCase)}
          onRun={() => void startEvaluation([testCase], environment, { isBatch: false })}
          onRemove={() => void remove(testCase)}
        />
      ))}
      {opened ? (
        <CaseEditor
          testCase={opened}
          onSave={(json) => saveEditedOrThrow(json, opened.id)}
          onClose={() => setOpened(undefined)}
        />
      ) : null}
    </View>
  );
}
