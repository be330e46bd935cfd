/** What the server keeps for a user beside the browser's settings. Keys come from it as empty texts, with `…Stored` true. */

const defaults = {
	zoteroAPIKey: '',
	signatureCert: '',
	signatureKey: '',
	signatureCa: '',
	aiProviderURL: '',
	aiProviderAPIKey: '',
	aiProviderModel: '',
	aiImageProviderAPIKey: '',
	aiImageProviderURL: '',
	aiImageModel: '',
	aiImageSize: '',
	aiRequestTimeout: '',
	zoteroAPIKeyStored: false,
	signatureKeyStored: false,
	aiProviderAPIKeyStored: false,
	aiImageProviderAPIKeyStored: false,
};

export type ViewSettingsRecord = typeof defaults;

export const getDefaultViewSettings = (): ViewSettingsRecord => ({ ...defaults });
