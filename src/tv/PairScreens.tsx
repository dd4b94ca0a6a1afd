import { router, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { parsePairingParams, parsePairingUri, type TvPairing } from '@/core/tv/pairing';
import { CodeCamera } from '@/src/platform/code-camera';
import { useI18n } from '@/src/ui/i18n';
import { RowsPage } from '@/src/ui/RowsPage';
import { LeadText } from '@/src/ui/rows';
import { text } from '@/src/ui/text-styles';
import { TvPairConfirm } from './TvPairConfirm';

/** Pairs with a TV whose link was opened on this phone. */
export function PairLink() {
  const { t } = useI18n();
  const params = useLocalSearchParams<Record<string, string>>();
  const pairing = parsePairingParams(params, new Date());
  const goBack = () => (router.canGoBack() ? router.back() : router.replace('/tvs'));
  return (
    <RowsPage title={t('tvs.pair')} testID="pair">
      {pairing ? (
        <TvPairConfirm key={pairing.tv} pairing={pairing} onCancel={goBack} />
      ) : (
        <LeadText>{t('tvs.pair.notCode')}</LeadText>
      )}
    </RowsPage>
  );
}

/** Pairs with a TV whose QR code the user scans. */
export function PairScreen() {
  const { t } = useI18n();
  const [pairing, setPairing] = useState<TvPairing | null>(null);
  const [isInvalid, setIsInvalid] = useState(false);
  const readCode = (code: string) => {
    const found = parsePairingUri(code, new Date());
    setIsInvalid(!found);
    setPairing((now) => now ?? found);
  };
  return (
    <RowsPage title={t('tvs.pair')} testID="pair">
      {pairing ? (
        <TvPairConfirm pairing={pairing} onCancel={() => setPairing(null)} />
      ) : (
        <>
          <CodeCamera
            why={t('tvs.pair.camera')}
            allow={t('tvs.pair.allow')}
            textStyle={text.lead}
            linkStyle={text.link}
            onCode={readCode}
          />
          <LeadText live={isInvalid}>{t(isInvalid ? 'tvs.pair.notCode' : 'tvs.pair.help')}</LeadText>
        </>
      )}
    </RowsPage>
  );
}
