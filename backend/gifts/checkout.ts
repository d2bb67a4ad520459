/*
 * Turns a gift order into a charge and cabinet rows inside one synchronous database transaction.
 * It first looks for an order with the same idempotency key, then resolves the recipient and
 * products, checks limits and extra fields, and charges before inserting. An error thrown at any
 * step rolls back the earlier ones. New and repeated orders build their reply with the same query,
 * so both get the same answer.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import type { GiftCheckoutResult } from '@/gift-shop/catalogue/records';
import type { RoleFields } from '../bots/botRecord';
import type { BackendContext } from '../context';
import { charge } from '../economy/balance';
import { ApiError, badRequest } from '../http/errors';
import type { UserRequest } from '../http/route';
import { findProduct, getRemainingQuantity } from './catalogue';
import { chooseVoiceMessageText } from './voiceMessageTexts';
import type { Product } from './products';
import { getRecipientRoleOrThrow, giftRecipientSchema } from './recipient';

const giftOrderSchema = giftRecipientSchema.extend({
  currency: z.string(),
  idempotencyKey: z.string().min(1).max(100),
  items: z
    .array(
      z.object({
        productId: z.string(),
        quantity: z.number().int().min(1).max(1000),
        extraFields: z.record(z.string(), z.string()).optional(),
      }),
    )
    .min(1)
    .max(100),
});

interface OrderLine {
  product: Product;
  quantity: number;
  extraFields?: Record<string, string>;
}

/**
 * Pays for gifts and puts them into the role's cabinet. Either everything succeeds or nothing
 * changes.
 */
export function checkOutGifts(context: BackendContext, request: UserRequest): GiftCheckoutResult {
  const { db, now } = context;
  const { userId, locale } = request;
  const order = request.body(giftOrderSchema);
  return db.transaction(() => {
    // The app repeats an order if the response was lost. Return the existing order, so that the
    // user does not pay twice.
    const existingOrderId = db
      .prepare('SELECT id FROM gift_orders WHERE user_id = ? AND idempotency_key = ?')
      .pluck()
      .get(userId, order.idempotencyKey) as string | undefined;
    // This comes before the other checks, because a repeat must succeed even if the first attempt
    // used up the weekly limit or the balance.
    if (existingOrderId) return getGiftCheckoutResult(context, existingOrderId);

    const receiver = getRecipientRoleOrThrow(context, userId, order);
    const lines = order.items.map(({ productId, ...line }): OrderLine => {
      const product = findProduct(productId);
      if (!product) throw badRequest('GiftNotFound');
      return { product, ...line };
    });
    checkWeeklyLimits(context, userId, lines);
    lines.forEach(assertRequiredGiftFieldsFilled);
    // For example, two gifts at 10 and one at 88 cost 2 * 10 + 88 = 108.
    const price = lines.reduce((sum, { product, quantity }) => sum + product.price * quantity, 0);

    const { nickname = '' } = JSON.parse(receiver.record) as RoleFields;
    charge(context, userId, `送礼物给 ${nickname}`, price);
    const id = randomUUID();
    db.prepare(
      'INSERT INTO gift_orders (id, user_id, idempotency_key, created_at) VALUES (?, ?, ?, ?)',
    ).run(id, userId, order.idempotencyKey, now());
    const addEntry = db.prepare(
      `INSERT INTO cabinet_entries
         (order_id, user_id, bot_id, product_code, gifted_at, heart_voice_text)
       VALUES (?, ?, ?, ?, ?, ?)`,
    );
    // Each unit gets its own row, which the weekly count relies on. Quantities 2 and 1 become
    // three codes at places 0, 1 and 2, and `place` runs on across lines, so neighbouring gifts
    // get different texts.
    lines
      .flatMap(({ product, quantity }) => Array<string>(quantity).fill(product.code))
      .forEach((code, place) =>
        addEntry.run(id, userId, receiver.id, code, now(), chooseVoiceMessageText(locale, place)),
      );
    return getGiftCheckoutResult(context, id);
  })();
}

const getGiftCheckoutResult = ({ db }: BackendContext, orderId: string): GiftCheckoutResult => ({
  orderId,
  gifts: db
    .prepare(
      `SELECT product_code AS productCode, CAST(id AS TEXT) AS cabinetEntryId
       FROM cabinet_entries WHERE order_id = ? ORDER BY id`,
    )
    .all(orderId) as GiftCheckoutResult['gifts'],
});

function checkWeeklyLimits(context: BackendContext, userId: string, lines: OrderLine[]): void {
  for (const { product } of lines) {
    // Adds up all lines with the same product, so that splitting an order cannot bypass the limit:
    // lines of 1 and 2 rings count as 3. Comparing by identity works because `findProduct` returns
    // the shared objects from `products`.
    const quantityInOrder = lines
      .filter((line) => line.product === product)
      .reduce((sum, { quantity }) => sum + quantity, 0);
    // Undefined means no limit, while 0 must still refuse the order, hence `??` and not `||`.
    if (quantityInOrder > (getRemainingQuantity(context, userId, product) ?? Infinity)) {
      throw new ApiError(429, 'WeeklyLimitReached');
    }
  }
}

function assertRequiredGiftFieldsFilled({ product, extraFields }: OrderLine): void {
  for (const { key, required, maxLength } of product.extraFields ?? []) {
    const text = extraFields?.[key] ?? '';
    // Blank text counts as missing, but the length check includes surrounding spaces. An optional
    // field may be left out, because it is then read as an empty string.
    if ((required && !text.trim()) || text.length > maxLength) throw badRequest(`Invalid ${key}`);
  }
}
