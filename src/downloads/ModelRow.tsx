import { modelRow } from '@/core/content/download-rows';
import { removeModel } from '@/src/listening/listener-engine';
import { getModel, MODEL_ID, useListenerModel } from '@/src/listening/model';
import { useI18n } from '@/src/ui/i18n';
import { DownloadRow } from './DownloadRow';
import type { RemoveTap } from './use-remove-tap';

/** The model that recognises recited words. */
export function ModelRow({ remove }: { remove: RemoveTap }) {
  const i18n = useI18n();
  const view = modelRow({ ...useListenerModel(), armed: remove.armed === MODEL_ID }, i18n);
  return (
    <DownloadRow
      title={i18n.t('downloads.model')}
      mark={{ icon: 'mic' }}
      view={view}
      onTap={getModel}
      onRemove={() => remove.tap(MODEL_ID, removeModel)}
      testID="downloads.model"
    />
  );
}
