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

type CloneStatus =
  | { kind: 'none' }
  | { kind: 'running' }
  /**
   * `isCurrent` is false if the name was empty when the cloning ended, or at any time since. The
   * user can then clone the voice again.
   */
  | { kind: 'finished'; voice: ClonedVoice; isCurrent: boolean };

/** The form of the cloning screen, with the voice that was cloned from the recording. */
export interface VoiceCloningForm {
  name: string;
  file?: VoiceFile;
  clone: CloneStatus;
}

export const EMPTY_CLONING_FORM: VoiceCloningForm = { name: '', clone: { kind: 'none' } };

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
  const { clone } = form;
  if (findMissingField(form)) return VoiceGenerateState.Disabled;
  if (clone.kind === 'running') return VoiceGenerateState.Generating;
  const isGenerated = clone.kind === 'finished' && clone.isCurrent;
  return isGenerated ? VoiceGenerateState.Generated : VoiceGenerateState.GenerateReady;
}

export function setFormVoiceName(form: VoiceCloningForm, name: string): VoiceCloningForm {
  const { clone } = form;
  if (clone.kind !== 'finished' || name.trim()) return { ...form, name };
  return { ...form, name, clone: { ...clone, isCurrent: false } };
}

/** Replaces or removes the recording, and removes the voice that was cloned from the old one. */
export const setFormRecording = (
  { name }: VoiceCloningForm,
  file?: VoiceFile,
): VoiceCloningForm => ({ name, file, clone: { kind: 'none' } });

/** Removes the previous voice, so that the user cannot save it while a new one is being cloned. */
export const markCloningStarted = (form: VoiceCloningForm): VoiceCloningForm => ({
  ...form,
  clone: { kind: 'running' },
});

export const markCloningFinished = (
  form: VoiceCloningForm,
  voice: ClonedVoice,
): VoiceCloningForm => ({
  ...form,
  clone: { kind: 'finished', voice, isCurrent: findMissingField(form) === undefined },
});

export const markCloningFailed = (form: VoiceCloningForm): VoiceCloningForm => ({
  ...form,
  clone: { kind: 'none' },
});
