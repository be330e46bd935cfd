/** Which earlier versions of documents somebody wants to keep. The settings page writes it, and the server goes by it. */

export const VERSION_SETTINGS = 'versions.json';

export interface VersionSettings {
	isKept: boolean;
	/** Of each document. */
	most: number;
	/** That lie between two of them at least. */
	minutes: number;
	/** Of a document; of larger ones none are kept. */
	megabytes: number;
	/** That the versions of all documents take together. The oldest make room. */
	megabytesOfAll: number;
}

export const usualVersions: VersionSettings = {
	isKept: true,
	most: 30,
	minutes: 0,
	megabytes: 100,
	megabytesOfAll: 2000,
};

/** Each as usual where it is missing, or nothing that could hold. */
export function readVersionSettings(
	stored: Partial<Record<keyof VersionSettings, unknown>>,
): VersionSettings {
	const number = (name: Exclude<keyof VersionSettings, 'isKept'>, least: number) => {
		const value = stored[name];
		return typeof value === 'number' && value >= least ? value : usualVersions[name];
	};
	return {
		isKept: stored.isKept !== false,
		most: number('most', 1),
		minutes: number('minutes', 0),
		megabytes: number('megabytes', 1),
		megabytesOfAll: number('megabytesOfAll', 1),
	};
}
