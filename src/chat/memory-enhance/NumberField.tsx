import { ThemedInput } from '@/ui/kit';

interface NumberFieldProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
}

/** A browser puts the cursor where the mouse is, after the text was selected. */
const selectOnClick: object = {
  onClick: ({ currentTarget }: { currentTarget: HTMLInputElement }) => currentTarget.select(),
};

/** An emptied field reads 0, so its number is selected: what is typed takes its place. */
export const NumberField = ({ label, value, onChange }: NumberFieldProps) => (
  <ThemedInput
    keyboardType="numeric"
    selectTextOnFocus
    accessibilityLabel={label}
    value={String(value)}
    onChangeText={(text) => onChange(Number(text))}
    className="min-h-11 w-[72px] rounded-xl bg-surface-muted px-2 text-center"
    {...selectOnClick}
  />
);
