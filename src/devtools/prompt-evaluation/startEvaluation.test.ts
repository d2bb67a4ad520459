import { apiClient } from '@/core/api';
import type { ApiEnvironment } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { alertQueue } from '@/platform/alert';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { createPromptEvaluationCase } from './cases/createPromptEvaluationCase';
import { isPromptEvaluationRunning } from './evaluationRun';
import { startEvaluation } from './startEvaluation';

const cases = [createPromptEvaluationCase('a'), createPromptEvaluationCase('b')];

const post = jest.spyOn(apiClient, 'post');
const share = jest.spyOn(files, 'export');

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  post.mockResolvedValue({ id: 'job' });
  jest.spyOn(apiClient, 'get').mockResolvedValue({ status: 'completed', completion: 'Sure!' });
  jest.spyOn(files, 'writeText').mockResolvedValue();
  share.mockResolvedValue();
});
afterEach(() => jest.useRealTimers());

function pressAlertButton(label?: string): void {
  const { id, buttons, options } = alertQueue.first()!;
  alertQueue.remove(id);
  if (label) buttons.find(({ text }) => text === label)!.onPress!();
  else options!.onDismiss!();
}

const runAllTimers = () => jest.runAllTimersAsync();

it.each<[ApiEnvironment, boolean, string | undefined]>([
  ['prod', true, '不可在 prod 批次執行'],
  ['prod', false, '即將呼叫 prod'],
  ['test', true, '執行全部測試集'],
])(
  'does not start in %s without a confirmation (batch: %s)',
  async (environment, isBatch, title) => {
    void startEvaluation(cases, environment, { isBatch });
    expect(alertQueue.first()!.title).toBe(title);
    if (alertQueue.first()!.buttons.length > 0) pressAlertButton();
    else alertQueue.remove(alertQueue.first()!.id);
    await runAllTimers();
    expect(post).not.toHaveBeenCalled();
  },
);

it('runs one evaluation at a time and shares its report', async () => {
  void startEvaluation(cases, 'beta', { isBatch: true });
  void startEvaluation([cases[0]!], 'beta', { isBatch: false });
  await jest.advanceTimersByTimeAsync(0);
  expect(isPromptEvaluationRunning()).toBe(true);
  pressAlertButton('開始執行');
  await runAllTimers();
  expect(isPromptEvaluationRunning()).toBe(false);
  expect(post).toHaveBeenCalledTimes(1);
  expect(toast).toHaveBeenCalledWith('報告已生成，1 次格式／請求失敗');
  expect(share).toHaveBeenCalledTimes(1);
});

it('stops the evaluation after a sign-out', async () => {
  void startEvaluation(cases, 'test', { isBatch: false });
  await jest.advanceTimersByTimeAsync(0);
  abortAllRunningTasksOfSession();
  await runAllTimers();
  expect(isPromptEvaluationRunning()).toBe(false);
  expect(post).toHaveBeenCalledTimes(1);
  expect(share).not.toHaveBeenCalled();
  expect(toast.error).not.toHaveBeenCalled();
});
