import { WEB_DOMAIN } from '@/core/text/addresses';

export const update = {
  'update.available': 'Velmo {version} is available',
  'update.available.detail': '{size} · tap to download and install',
  'update.checking': 'Checking…',
  'update.downloading': 'Downloading Velmo {version}',
  'update.downloading.detail': '{received} of {size}',
  'update.failed': 'The update could not be downloaded',
  'update.failed.detail': 'Tap to try again',
  'update.failed.signer': 'This update is signed with Velmo’s new key',
  'update.failed.signer.detail': `Android will not install it over this copy. Uninstall Velmo, then install the new build from ${WEB_DOMAIN}. Once.`,
  'update.failed.verify': 'The downloaded file did not check out and was discarded',
  'update.failed.verify.detail': 'Tap to download it again',
  'update.installing': 'Opening the installer…',
  'update.notChecked': 'Not checked yet',
  'update.offline': 'The update server could not be reached',
  'update.ready': 'Velmo {version} is downloaded',
  'update.ready.detail': 'Tap to install',
  'update.upToDate': 'Up to date · {version}',
} as const;
