import { logger } from '@/core/diagnostics';
import { trtcService } from '../room';
import type { Call } from './Call';
import { SILENCE_PROMPT } from './Silence';
import { startHeartbeat } from './startHeartbeat';
import type { CallState } from './types';

function watchSilence({ view, part, inputs: { botId } }: Call): (() => void) | undefined {
  const prompt = async () => {
    const { uid, taskId } = part?.session ?? {};
    if (!uid || !taskId) return;
    try {
      await trtcService.sendTextToAI({ sender: uid, botId }, SILENCE_PROMPT);
    } catch (error) {
      logger.error('[TRTC-AI] silence prompt failed', error);
    }
  };
  return part?.silence.watch(prompt, () => view.change({ inactivityTimedOut: true }));
}

function startWatches(call: Call, { phase, session }: CallState): ((() => void) | undefined)[] {
  const isRunning = session && (phase === 'connecting' || phase === 'joined');
  const noteMinutes = (left: number) => {
    if (left <= 0) call.view.change({ quotaExhausted: true });
  };
  return [
    isRunning ? startHeartbeat(session.id, noteMinutes) : undefined,
    phase === 'joined' ? watchSilence(call) : undefined,
  ];
}

/** What runs beside a call begins anew with each phase and each session. */
export function watchOver(call: Call): void {
  let watched = call.view.getState();
  let stops: ReturnType<typeof startWatches> = [];
  call.view.subscribe(() => {
    const now = call.view.getState();
    if (now.phase === watched.phase && now.session === watched.session) return;
    watched = now;
    stops.forEach((stop) => stop?.());
    stops = startWatches(call, now);
  });
}
