/*
 * Lists the stored test cases and lets the user edit, import, export and run them. The cases come
 * from a subscription to the stored JSON text, not from state in the panel, so a change to the
 * store reaches the list through that subscription. While an evaluation runs, the buttons at the
 * top are disabled and the cards are locked.
 */
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { apiClient } from '@/core/api';
import { DANGER_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { Notice } from '../parts/Notice';
import { createPromptEvaluationCase } from './cases/createPromptEvaluationCase';
import type { PromptEvaluationCase } from './cases/PromptEvaluationCase';
import { getStoredTestCasesJson, loadTestCases, subscribeToTestCases } from './cases/storedCases';
import { useIsPromptEvaluationRunning } from './evaluationRun';
import {
  duplicateTestCase,
  exportTestCases,
  importTestCases,
  removeTestCase,
  saveEditedTestCase,
} from './panel/caseActions';
import { TestCaseCard } from './panel/TestCaseCard';
import { CaseEditor } from './panel/CaseEditor';
import { EvaluationStatus } from './panel/EvaluationStatus';
import { logAndShowError } from './runAndShowErrors';
import { startEvaluation } from './startEvaluation';

const LOADING_ERROR = {
  log: 'Failed to load Prompt evaluation cases:',
  toast: '測試集讀取失敗：',
};

/** Returns the stored test cases. If they are invalid, shows an error and returns an example. */
function useStoredCases(): PromptEvaluationCase[] {
  // The snapshot is text, which React compares by content, so equal text causes no new render. A
  // snapshot parsed here would be a new object on each call, and React would render again and
  // again.
  const text = useSyncExternalStore(
    subscribeToTestCases,
    getStoredTestCasesJson,
    getStoredTestCasesJson,
  );
  // Parses once per text. This also keeps `failure` the same object between renders, so the effect
  // below does not report the same error again on each render.
  const { cases, failure } = useMemo(() => loadTestCases(text), [text]);
  // Showing a toast is a side effect, so it must wait until after rendering.
  useEffect(() => {
    if (failure) logAndShowError(LOADING_ERROR, failure.error);
  }, [failure]);
  return cases;
}

/**
 * Sends fixed chat situations to an AI model, with the app's real prompt, and creates a report of
 * the responses.
 */
export function PromptEvaluationPanel() {
  const cases = useStoredCases();
  // The case in the editor, or undefined if the editor is closed. A new case is held here first,
  // outside the list. On saving, its id at the time of opening goes along with the edited JSON,
  // because the user may have changed the id in the text.
  const [opened, setOpened] = useState<PromptEvaluationCase>();
  const isRunning = useIsPromptEvaluationRunning();
  // The environment shown below is the same value that is passed to each run.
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
          onPress={() => void importTestCases()}
        />
        <ActionButton
          label="匯出 JSON"
          disabled={isRunning}
          onPress={() => void exportTestCases(cases)}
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
        <TestCaseCard
          key={testCase.id}
          testCase={testCase}
          isLocked={isRunning}
          onEdit={() => setOpened(testCase)}
          onCopy={() => void duplicateTestCase(testCase)}
          onRun={() => void startEvaluation([testCase], environment, { isBatch: false })}
          onRemove={() => void removeTestCase(testCase)}
        />
      ))}
      {opened ? (
        <CaseEditor
          testCase={opened}
          onSave={(json) => saveEditedTestCase(json, opened.id)}
          onClose={() => setOpened(undefined)}
        />
      ) : null}
    </View>
  );
}
