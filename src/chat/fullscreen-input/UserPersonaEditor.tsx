import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';
import { getContacts } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { savePersona } from './savePersona';
import { TextEditor } from './TextEditor';

interface UserPersonaEditorProps {
  contactId: string;
  placeholder?: string;
}

/** Edits the user's persona: the text that describes the user to a role. */
export function UserPersonaEditor({ contactId, placeholder }: UserPersonaEditorProps) {
  const { contact } = useContact(contactId);
  useTrackPageView(contactId);
  return (
    <TextEditor
      inputId="myPersona"
      placeholder={placeholder}
      savedText={contact?.myPersona ?? ''}
      onSave={(persona) => savePersona(contactId, persona)}
    />
  );
}

function useTrackPageView(contactId: string): void {
  useFocusEffect(
    useCallback(() => {
      const role = getContacts().find(({ id }) => id === contactId);
      sensorTrack.setPathname('/chat/fullscreenInput');
      sensorTrack.updatePageInfo({ id: contactId, title: role?.name ?? '', type: 'ROLE' });
      sensorTrack.pageView();
    }, [contactId]),
  );
}
