/** How connectors run, for embedding code. Our own code imports the functions themselves. */

import { app } from '../../core/app';
import { publishIn } from '../../core/publishIn';
import * as moving from '../../geometry/connectors/moving';
import { RouteInfo } from '../../geometry/connectors/RouteInfo';
import * as routes from '../../geometry/connectors/route';
import * as ties from '../../geometry/connectors/ties';
import * as tracks from '../../geometry/connectors/track';
import * as checks from '../../vector/previews/connectorCheck';

/**
 * Where two of these modules export the same name, the one spread later wins, with the checks
 * last.
 */
const ConnectorRouter = { ...ties, ...tracks, ...routes, ...moving, ...checks };

publishIn('vexa', { ConnectorRouter, RouteInfo });

// Set when this module runs; feature.ts loads it only after the map reports
// `initializationcomplete`.
app.definitions.checkConnectors = checks.checkAgainstTheEngine;
