/** The cloud accounts that people have told of. They are kept in the browser, for all windows. */

import { app } from '../../../core/app';
import { isObject, isValidKind } from '../../../protocol/cloudProviders';
import { CLOUD_ACCOUNTS_KEY, changeList, hasId, newId, readList } from '../storedLists';

export interface CloudAccount {
	id: string;
	/** As people call it. */
	name: string;
	/** Of its server. */
	url: string;
	/** The service that runs the server. */
	kind: string;
}

export type AccountValues = Omit<CloudAccount, 'id'>;

export function getRegisteredCloudProviders(): CloudAccount[] {
	try {
		return readList(CLOUD_ACCOUNTS_KEY).filter(isAccount);
	} catch (error) {
		console.error('Failed to read cloud providers:', error);
		return [];
	}
}

const isAccount = (value: unknown): value is CloudAccount =>
	isObject(value) &&
	[value.id, value.name, value.url].every((text) => typeof text === 'string') &&
	isValidKind(value.kind);

/** Each of these says whether the browser has taken the change. */
export const addAccount = (values: AccountValues): boolean =>
	tryChange((all) => [...all, { id: newId(), ...values }]);

/** What else is stored with it stays. */
export const changeAccount = (id: string, values: AccountValues): boolean =>
	tryChange((all) => all.map((account) => (hasId(account, id) ? { ...account, ...values } : account)));

export const removeAccount = (id: string): boolean =>
	tryChange((all) => all.filter((account) => !hasId(account, id)));

function tryChange(change: (all: unknown[]) => unknown[]): boolean {
	try {
		changeList(CLOUD_ACCOUNTS_KEY, change);
		return true;
	} catch (error) {
		app.console.error('Failed to keep the cloud accounts:', error);
		return false;
	}
}
