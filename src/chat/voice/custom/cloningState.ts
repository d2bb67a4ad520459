import type { VoiceFile } from '../service/fileTypes';
import type { ClonedVoice } from './cloneVoice';

/** The steps of cloning a voice, in their order. */
export enum VoiceGenerateState {
  /** The name or the recording is missing. */
  Disabled,
  GenerateReady,
  Generating,
  Generated,
}

/** The form of the cloning screen, and the clone that was made from it. */
export interface CloningForm {
  name: string;
  file?: VoiceFile;
  isRunning: boolean;
  clone?: ClonedVoice;
  /**
   * Whether the name and the recording have been present since the clone was finished. If one of
   * them was removed meanwhile, the clone does not belong to the form any more.
   */
  isCloneCurrent: boolean;
}

export const EMPTY_CLONING_FORM: CloningForm = {
  name: '',
  isRunning: false,
  isCloneCurrent: false,
};

const isComplete = ({ name, file }: CloningForm) => name.trim() !== '' && file !== undefined;

/**
 * Returns the step that the screen shows. If the form is incomplete, the screen shows that even
 * while a job is running.
 */
export function getGenerateState(form: CloningForm): VoiceGenerateState {
  if (!isComplete(form)) return VoiceGenerateState.Disabled;
  if (form.isRunning) return VoiceGenerateState.Generating;
  return form.isCloneCurrent ? VoiceGenerateState.Generated : VoiceGenerateState.GenerateReady;
}

export const changeVoiceName = (form: CloningForm, name: string): CloningForm => ({
  ...form,
  name,
  isCloneCurrent: form.isCloneCurrent && name.trim() !== '',
});

/** Replaces or removes the recording, and drops the clone that was made from the old one. */
export const changeRecording = ({ name }: CloningForm, file?: VoiceFile): CloningForm => ({
  ...EMPTY_CLONING_FORM,
  name,
  file,
});

/** Removes the previous clone, so that the user cannot save it while the next one is being made. */
export const startCloning = ({ name, file }: CloningForm): CloningForm => ({
  ...EMPTY_CLONING_FORM,
  name,
  file,
  isRunning: true,
});

export const finishCloning = (form: CloningForm, clone: ClonedVoice): CloningForm => ({
  ...form,
  isRunning: false,
  clone,
  isCloneCurrent: isComplete(form),
});

export const failCloning = (form: CloningForm): CloningForm => ({
  ...form,
  isRunning: false,
  clone: undefined,
  isCloneCurrent: false,
});
