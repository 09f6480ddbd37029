export { openDatabaseAsync as openDatabase, type SQLiteDatabase as Database } from 'expo-sqlite';
