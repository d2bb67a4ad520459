import type { VoiceFile } from '../service/fileTypes';
import type { ClonedVoice } from './cloneVoice';

/** The steps of cloning a voice, in order. */
export enum VoiceGenerateState {
  /** The button that clones the voice is disabled, because the name or the recording is missing. */
  Disabled,
  GenerateReady,
  Generating,
  Generated,
}

/** The form of the cloning screen, with the cloned voice if there is one. */
export interface VoiceCloningForm {
  name: string;
  file?: VoiceFile;
  isCloning: boolean;
  clone?: ClonedVoice;
  /**
   * Whether the cloned voice still belongs to the name and the recording in the form. False after
   * the user has removed the name or the recording.
   */
  isCloneCurrent: boolean;
}

export const EMPTY_CLONING_FORM: VoiceCloningForm = {
  name: '',
  isCloning: false,
  isCloneCurrent: false,
};

/** Returns the field that the user has to fill in next. */
export function findMissingField({ name, file }: VoiceCloningForm): 'name' | 'file' | undefined {
  if (!name.trim()) return 'name';
  return file ? undefined : 'file';
}

/**
 * Returns the step that the screen shows. An incomplete form is always `Disabled`, even while a
 * voice is being cloned.
 */
export function getVoiceGenerationState(form: VoiceCloningForm): VoiceGenerateState {
  if (findMissingField(form)) return VoiceGenerateState.Disabled;
  if (form.isCloning) return VoiceGenerateState.Generating;
  return form.isCloneCurrent ? VoiceGenerateState.Generated : VoiceGenerateState.GenerateReady;
}

export const setFormVoiceName = (form: VoiceCloningForm, name: string): VoiceCloningForm => ({
  ...form,
  name,
  isCloneCurrent: form.isCloneCurrent && name.trim() !== '',
});

/**
 * Replaces or removes the recording. Also removes the voice that was cloned from the old recording.
 */
export const setFormRecording = (
  { name }: VoiceCloningForm,
  file?: VoiceFile,
): VoiceCloningForm => ({
  ...EMPTY_CLONING_FORM,
  name,
  file,
});

/**
 * Keeps the name and the recording, but removes the previous cloned voice. Otherwise, the user
 * could save the old voice while a new one is being created.
 */
export const markCloningStarted = ({ name, file }: VoiceCloningForm): VoiceCloningForm => ({
  ...EMPTY_CLONING_FORM,
  name,
  file,
  isCloning: true,
});

export const markCloningFinished = (
  form: VoiceCloningForm,
  clone: ClonedVoice,
): VoiceCloningForm => ({
  ...form,
  isCloning: false,
  clone,
  isCloneCurrent: findMissingField(form) === undefined,
});

export const markCloningFailed = (form: VoiceCloningForm): VoiceCloningForm => ({
  ...form,
  isCloning: false,
  clone: undefined,
  isCloneCurrent: false,
});
