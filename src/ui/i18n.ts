import { createContext, useContext } from 'react';
import { createI18n, type I18n } from '@/core/text/i18n';

/** The app's texts with the phone's time format and zone. Outside of the provider: plain English. */
export const I18nContext = createContext<I18n>(createI18n());

export const useI18n = () => useContext(I18nContext);
