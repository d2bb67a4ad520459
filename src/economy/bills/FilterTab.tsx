import { cn } from '@/core/app';
import { Button } from '@/ui/kit';
import { PINK_TEXT } from '../wallet/pinkText';

interface FilterTabProps {
  label: string;
  active: boolean;
  onPress: () => void;
}

/** Shows only bills of one kind. */
export const FilterTab = ({ label, active, onPress }: FilterTabProps) => (
  <Button
    accessibilityRole="tab"
    aria-selected={active}
    text={label}
    className={cn('min-h-11 rounded-full px-5', active ? 'bg-primary/20' : 'bg-surface')}
    textClassName={cn('text-[14px] leading-5', active ? PINK_TEXT : 'text-text/70')}
    onPress={onPress}
  />
);
