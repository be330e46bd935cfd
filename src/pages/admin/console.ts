/** Which page of the console this is. Each begins with its entry in `Admin`. */

import { Analytics } from './Analytics';
import { ClusterOverview, ClusterOverviewAbout } from './Cluster';
import { Log } from './Log';
import { l10nstrings } from './labels';
import { Overview } from './Overview';
import { History, ServerAudit } from './reports';
import { Settings } from './Settings';

const Admin = {
	Overview,
	Analytics,
	ServerAudit,
	History,
	Log,
	Settings,
	ClusterOverview,
	ClusterOverviewAbout,
};

const entries: Record<string, (host: string, routeToken: string) => void> = {
	overview: Overview,
	analytics: Analytics,
	audit: ServerAudit,
	history: History,
	log: Log,
	settings: Settings,
	cluster: ClusterOverview,
	about: ClusterOverviewAbout,
};

export function startConsole(): void {
	const { host } = location;
	Object.assign(window, { Admin, l10nstrings, host });
	const { page = '', routeToken = '' } = document.body.dataset;
	entries[page](host, routeToken);
}
