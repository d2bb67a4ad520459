import type { VoiceFile } from '../service/fileTypes';
import type { ClonedVoice } from './cloneVoice';

/** In the order in which a voice comes about. */
export enum VoiceGenerateState {
  Disabled,
  GenerateReady,
  Generating,
  Generated,
}

/** What the cloning screen holds. It never changes in place. */
export interface Cloning {
  name: string;
  file?: VoiceFile;
  /** A voice is being made. */
  isRunning: boolean;
  clone?: ClonedVoice;
  /** The clone was made of what the form says, which has been complete ever since. */
  isDone: boolean;
}

export const EMPTY_CLONING: Cloning = { name: '', isRunning: false, isDone: false };

const isComplete = ({ name, file }: Cloning) => !!name.trim() && !!file;

/** Where the button stands. It follows the form at once, also while a voice is being made. */
export function getGenerateState(cloning: Cloning): VoiceGenerateState {
  if (!isComplete(cloning)) return VoiceGenerateState.Disabled;
  if (cloning.isRunning) return VoiceGenerateState.Generating;
  return cloning.isDone ? VoiceGenerateState.Generated : VoiceGenerateState.GenerateReady;
}

export const withName = (cloning: Cloning, name: string): Cloning => ({
  ...cloning,
  name,
  isDone: cloning.isDone && !!name.trim(),
});

/** Another recording, or none. What was made of the last one goes with it. */
export const withFile = ({ name }: Cloning, file?: VoiceFile): Cloning => ({
  ...EMPTY_CLONING,
  name,
  file,
});

/** Until it ends there is nothing that could be saved by mistake. */
export const begun = ({ name, file }: Cloning): Cloning => ({
  ...EMPTY_CLONING,
  name,
  file,
  isRunning: true,
});

export const ended = (cloning: Cloning, clone?: ClonedVoice): Cloning => ({
  ...cloning,
  isRunning: false,
  clone,
  isDone: !!clone && isComplete(cloning),
});
