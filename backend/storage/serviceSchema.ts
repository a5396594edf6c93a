import type { Schema } from "./migrations.ts"

/** What the shared mechanisms keep, beside the families' own tables. */
export const serviceSchema: Schema = {
  name: "service",
  schema: [
    `CREATE TABLE file_use (
       sha256 TEXT NOT NULL,
       record_table TEXT NOT NULL,
       position INTEGER NOT NULL,
       PRIMARY KEY (record_table, position, sha256)
     ) STRICT, WITHOUT ROWID;
     CREATE INDEX file_use_by_file ON file_use (sha256);
     CREATE TABLE creation (
       tenant TEXT NOT NULL,
       user TEXT NOT NULL,
       address TEXT NOT NULL,
       client_key TEXT NOT NULL,
       project TEXT,
       created_at TEXT NOT NULL,
       answer TEXT NOT NULL,
       PRIMARY KEY (tenant, user, address, client_key)
     ) STRICT;
     CREATE TABLE job (
       tenant TEXT NOT NULL,
       name TEXT NOT NULL,
       subject TEXT NOT NULL,
       project TEXT,
       state TEXT NOT NULL,
       started_at TEXT NOT NULL,
       ended_at TEXT,
       result TEXT,
       PRIMARY KEY (tenant, name, subject)
     ) STRICT, WITHOUT ROWID;`,
  ],
}
