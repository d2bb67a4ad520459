import { logger } from '@/core/diagnostics';
import { trtcService } from '../room';
import type { Call } from './Call';
import { SILENCE_PROMPT } from './SilenceDetector';
import { startHeartbeat } from './startHeartbeat';
import type { CallState } from './types';

/**
 * Sends heartbeats and detects silence during a call. Restarts these tasks when the phase or the
 * session changes, and stops them when the call ends.
 */
export function startCallHeartbeatAndSilenceDetection(call: Call): void {
  let { phase, session } = call.view.getState();
  let monitors: (() => void)[] = [];
  // There is no need to unsubscribe, because the call's state is discarded with its screen.
  call.view.subscribe(() => {
    const state = call.view.getState();
    if (state.phase === phase && state.session === session) return;
    ({ phase, session } = state);
    monitors.forEach((stop) => stop());
    monitors = startTasksForCallPhase(call, state);
  });
}

/**
 * Starts the heartbeats and the silence detection, if the call's phase needs them. Returns
 * functions that stop them.
 */
function startTasksForCallPhase(call: Call, { phase, session }: CallState): (() => void)[] {
  const monitors: (() => void)[] = [];
  if (session && (phase === 'connecting' || phase === 'joined')) {
    const stopHeartbeat = startHeartbeat(session.id, (minutesLeft) => {
      if (minutesLeft <= 0) call.view.change({ quotaExhausted: true });
    });
    monitors.push(stopHeartbeat);
  }
  if (call.unpausedPart && phase === 'joined') {
    const stopDetector = call.unpausedPart.silenceDetector.start(
      () => void sendPromptAfterSilence(call),
      () => call.view.change({ inactivityTimedOut: true }),
    );
    monitors.push(stopDetector);
  }
  return monitors;
}

/** Makes the AI agent begin a new topic. Never rejects. */
async function sendPromptAfterSilence({ unpausedPart, inputs: { botId } }: Call): Promise<void> {
  const { uid, taskId } = unpausedPart?.session ?? {};
  if (!uid || !taskId) return;
  try {
    await trtcService.sendTextToAI({ sender: uid, botId }, SILENCE_PROMPT);
  } catch (error) {
    logger.error('[TRTC-AI] silence prompt failed', error);
  }
}
