import axios from 'axios';
import { APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { i18n, toBackendLanguageTag } from '../i18n';
import { getEnvironmentUrl } from './environment';
import { API_HEADER_KEYS } from './headers';
import { getToken } from './storedTokens';

/** The HTTP client behind `apiClient`. Without a configured URL, it uses the page's origin. */
export const http = axios.create({ baseURL: getEnvironmentUrl(), timeout: 60_000 });

export const defaultHeaders = http.defaults.headers.common;

Object.assign(defaultHeaders, {
  'Content-Type': 'application/json',
  [API_HEADER_KEYS.DEVICE_ID_KEY]: getUUID(),
  [API_HEADER_KEYS.LOCALE_KEY]: toBackendLanguageTag(i18n.language),
  ...APP_IDENTITY_HEADERS,
  [API_HEADER_KEYS.ACCESS_TOKEN_KEY]: getToken() ?? '',
});
