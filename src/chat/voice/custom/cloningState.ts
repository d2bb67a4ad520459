import type { VoiceFile } from '../service/fileTypes';
import type { ClonedVoice } from './cloneVoice';

/** The steps of cloning a voice, in order. */
export enum VoiceGenerateState {
  /** The name or the recording is missing. */
  Disabled,
  GenerateReady,
  Generating,
  Generated,
}

/** The form of the cloning screen, with the cloned voice if there is one. */
export interface CloningForm {
  name: string;
  file?: VoiceFile;
  isRunning: boolean;
  clone?: ClonedVoice;
  /**
   * Whether the name and the recording have stayed in the form since the clone job ended. If the
   * user has removed one of them, the cloned voice no longer matches the form.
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
 * Returns the step that the screen shows. `Disabled` has priority: an incomplete form is shown as
 * incomplete even while a clone job is running.
 */
export function getGenerateState(form: CloningForm): VoiceGenerateState {
  if (!isComplete(form)) return VoiceGenerateState.Disabled;
  if (form.isRunning) return VoiceGenerateState.Generating;
  return form.isCloneCurrent ? VoiceGenerateState.Generated : VoiceGenerateState.GenerateReady;
}

export const setVoiceName = (form: CloningForm, name: string): CloningForm => ({
  ...form,
  name,
  isCloneCurrent: form.isCloneCurrent && name.trim() !== '',
});

/**
 * Replaces or removes the recording. Also removes the voice that was cloned from the old recording.
 */
export const setRecording = ({ name }: CloningForm, file?: VoiceFile): CloningForm => ({
  ...EMPTY_CLONING_FORM,
  name,
  file,
});

/**
 * Removes the previous cloned voice, so that the user cannot save it while a new one is being
 * created.
 */
export const markCloningStarted = ({ name, file }: CloningForm): CloningForm => ({
  ...EMPTY_CLONING_FORM,
  name,
  file,
  isRunning: true,
});

export const markCloningFinished = (form: CloningForm, clone: ClonedVoice): CloningForm => ({
  ...form,
  isRunning: false,
  clone,
  isCloneCurrent: isComplete(form),
});

export const markCloningFailed = (form: CloningForm): CloningForm => ({
  ...form,
  isRunning: false,
  clone: undefined,
  isCloneCurrent: false,
});
