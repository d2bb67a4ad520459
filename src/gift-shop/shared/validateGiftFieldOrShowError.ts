/*
 * Checks the text of a gift's extra field, and shows an error message if a required field is
 * blank.
 */
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import type { GiftExtraField } from '../catalogue/records';

export function validateGiftFieldOrShowError(
  field: GiftExtraField | undefined,
  text: string,
): boolean {
  // Text of spaces only counts as blank.
  if (!field?.required || text.trim()) return true;
  toast.error(i18n.t('请填写{{field}}', { field: field.placeholder || i18n.t('额外信息') }));
  return false;
}
