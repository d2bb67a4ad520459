/*
 * Connects the three gift endpoints to the catalogue, checkout and cabinet code, passing the
 * signed-in user's request on to each.
 */
import type { BackendContext } from '../context';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { createSpeechSynthesizer } from '../speech/speechSynthesis';
import { readReceivedGiftsPage } from './cabinet';
import { readCatalogue } from './catalogue';
import { checkOutGifts } from './checkout';
import { getRecipientRoleOrThrow, giftRecipientSchema } from './recipient';

/**
 * The default synthesizer is created once per call of this function, so cabinet requests share it.
 * A caller can pass another one.
 */
export const createGiftRoutes = (
  context: BackendContext,
  speak = createSpeechSynthesizer(process.env),
): Route[] => [
  createAuthenticatedRoute('GET', '/v1/gift/products/', (request) => {
    // Called for its check alone: it throws if the role or chat does not fit, and the result is
    // dropped.
    getRecipientRoleOrThrow(context, request.userId, request.fields(giftRecipientSchema));
    return { products: readCatalogue(context, request.userId, request.locale) };
  }),
  createAuthenticatedRoute('POST', '/v1/gift/checkout/', (request) =>
    checkOutGifts(context, request),
  ),
  createAuthenticatedRoute('GET', '/v1/gift/cabinet/', (request) =>
    readReceivedGiftsPage(context, speak, request),
  ),
];
